/*
 * Lists the labs features the user is offered and switches them by writing flags. Switching on
 * leads from a confirmation dialog to the write, then to tracking and, for some features, to their
 * settings. Switching off first works out which flags change, and asks about the consent if call
 * transcription ends with them. Both ways share `write`, and its result decides whether the later
 * steps run. The switches show the flags from the hook, not a local copy.
 */
import { k, t, translateWithNodes } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import { showDialog, useAppDispatch, useCurrentUser, useFeatureFlags } from '@/renderer/store';
import {
  ExternalTextLink,
  InlineBanner,
  NotificationTone,
  SettingsPageFrame,
  useAttempt,
  useConfirmDialog,
  useIsMounted,
} from '@/renderer/ui';
import { PrivacyPolicyLink } from '../consent/PrivacyPolicyLink';
import { useWithdrawAiConsent } from '../consent/useAiPrivacyConsent';
import { type AiFeatureDefinition, labsFeatures, trackAiFeatureState } from '../features/aiFeatures';
import { type AiFlags, getLabsDeactivation, useAiFlags, writeAiFlags } from '../features/aiFlags';
import { useIsFeatureOffered } from '../features/useIsFeatureOffered';
import { Paragraphs } from '../shared/Paragraphs';
import { LabsFeatureRow } from './LabsFeatureRow';
import styles from './LabsFeatureRow.module.css';

export function LabsSettingsPage() {
  const dispatch = useAppDispatch();
  const { id: uid } = useCurrentUser();
  const { isTestAccount } = useFeatureFlags();
  const flags = useAiFlags();
  const isOffered = useIsFeatureOffered();
  const isMounted = useIsMounted();
  const attempt = useAttempt();
  const askToConfirm = useConfirmDialog();
  const askToWithdraw = useWithdrawAiConsent();

  // Failures end in `useAttempt`, so callers get `false` instead of an exception.
  const write = (changes: AiFlags) => attempt('Could not set labs flag', () => writeAiFlags(uid, changes));
  const openSettings = ({ flag }: AiFeatureDefinition) =>
    dispatch(showDialog({ type: 'settings', subPath: `labs/${flag}` }));

  async function activate(feature: AiFeatureDefinition) {
    // The feature's flag goes into the same call as transcription and the test pool, so there is
    // one success or failure for them together.
    if (!(await write({ hasCallTranscription: true, hasTestPool: true, [feature.flag]: true }))) return;
    trackAiFeatureState('hasCallTranscription', true);
    // The user may have left the page during the write. Without the check, the settings would open
    // over whatever they went on to.
    if (feature.openSettingsAfterActivation && isMounted()) openSettings(feature);
  }

  async function deactivate({ flag }: AiFeatureDefinition) {
    const changes = getLabsDeactivation(flags, flag);
    // The key's presence counts, not its value: transcription ends if the deactivation touches
    // that flag.
    const endsTranscripts = 'hasCallTranscription' in changes;
    // Asked before anything is written, so a refusal leaves the flags as they were and the switch
    // on.
    if (endsTranscripts && !(await askToWithdraw())) return;
    // `write` has to stay the first operand. The other way round, a deactivation that keeps
    // transcription would never be written.
    if ((await write(changes)) && endsTranscripts) trackAiFeatureState('hasCallTranscription', false);
  }

  function confirmActivation(feature: AiFeatureDefinition) {
    askToConfirm({
      text: translateWithNodes(
        k.settingsLabs_data_improvement_privacy_description,
        <PrivacyPolicyLink key="policy" />,
      ),
      actionLabel: t(k.settingsLabs_data_improvement_privacy_accept_button),
      onAction: () => activate(feature),
    });
  }

  // A test feature is left out for ordinary users unless its flag is on, so that they can still
  // switch it off. A feature that isn't offered is left out even when it is on.
  const features = labsFeatures.filter(
    (feature) => isOffered(feature) && (!feature.testAccountOnly || isTestAccount || flags[feature.flag]),
  );
  return (
    <SettingsPageFrame
      title={t(k.settingsLabs_settings_headline)}
      description={<Paragraphs text={t(k.settingsLabs_settings_subheadline)} />}
    >
      <InlineBanner
        tone={NotificationTone.INFO}
        customIcon={<Icons.AiSparks size={16} />}
        title={t(k.settingsLabs_settings_tideway_title)}
        message={
          <>
            <Paragraphs text={t(k.settingsLabs_settings_tideway_description)} />
            <ExternalTextLink to={t(k.settingsLabs_settings_tideway_button_url)} className={styles.offer}>
              {t(k.settingsLabs_settings_tideway_button_text)}
            </ExternalTextLink>
          </>
        }
      />
      <ul className={styles.list}>
        {features.map((feature) => (
          <LabsFeatureRow
            key={feature.flag}
            feature={feature}
            checked={!!flags[feature.flag]}
            // What is on can always be switched off.
            disabled={!!feature.needsSummaries && !flags.hasCallSummary && !flags[feature.flag]}
            isTestAccount={!!isTestAccount}
            onChange={(isOn) => (isOn ? confirmActivation(feature) : deactivate(feature))}
            onSettingsClick={() => openSettings(feature)}
          />
        ))}
      </ul>
    </SettingsPageFrame>
  );
}
