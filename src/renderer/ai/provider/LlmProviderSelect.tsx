/*
 * Lets an administrator pick the provider from a select. A choice passes through `confirmChange`,
 * which asks, to `change`, which writes the account's flag and announces the result. Meanwhile the
 * select stays on the former provider, as its value moves on after a successful write and not on
 * the click.
 */
import { useState } from 'react';
import { k, t, translateWithNodes } from '@/i18n';
import { appLogger } from '@/renderer/core/logging';
import { setAccountFeatureFlags, useCurrentUser, useIsAdmin } from '@/renderer/store';
import {
  Divider,
  ExternalTextLink,
  LinkStyle,
  NotificationTone,
  Select,
  useAttempt,
  useConfirmDialog,
  useSnackbar,
} from '@/renderer/ui';
import { BetaBadge } from '../shared/BetaBadge';
import styles from './LlmProviderSelect.module.css';
import { LLM_PROVIDERS, type LlmProvider, useLlmProvider } from './llmProviders';

const TITLE = 'Large Language Model';

/** The provider of the whole account, for administrators. It shows only what is stored. */
export function LlmProviderSelect() {
  const askToConfirm = useConfirmDialog();
  // Two ids with different jobs: the flags are written under `masterSipId`, while the check for
  // administrators takes `webUserId`.
  const { masterSipId, webUserId } = useCurrentUser();
  const { showSnackbar } = useSnackbar();
  const attempt = useAttempt();
  const preferred = useLlmProvider();
  // A preference of the administrator's own must not hide what they have set for everybody.
  const [changed, setChanged] = useState<LlmProvider>();
  // Once set, `changed` wins until the component is gone. Say the administrator prefers Mistral
  // personally and sets OpenAI for the account: `preferred` remains 'mistral', and the select
  // would jump back without `changed`.
  const provider = changed ?? preferred;
  // Has to follow the hooks above, which must run in the same order on each render.
  if (!useIsAdmin(webUserId)) return null;

  async function change(chosen: LlmProvider) {
    // The choice is stored as one boolean, so 'openai' is written as `false`. A third provider
    // couldn't be told apart by this flag.
    const flags = { hasAiProviderPreferenceMistral: chosen === 'mistral' };
    if (
      await attempt('Could not change the LLM provider', () => setAccountFeatureFlags(masterSipId, flags))
    ) {
      setChanged(chosen);
      showSnackbar(
        t(k.aiFeatures_llmProvider_confirm_snackbar, LLM_PROVIDERS[chosen].name),
        NotificationTone.SUCCESS,
      );
    }
  }

  function confirmChange(chosen: LlmProvider) {
    // Picking the provider that is already shown neither asks nor writes.
    if (chosen === provider) return;
    // Logged before the dialog opens, so the entry tells of an intention and not of a completed
    // change.
    appLogger.info('handleChangeLlmProvider', chosen);
    askToConfirm({
      text: t(k.aiFeatures_llmProvider_confirm_modal_general),
      actionLabel: t(k.aiFeatures_llmProvider_confirm_modal_accept_button),
      onAction: () => change(chosen),
    });
  }

  return (
    <>
      <div>
        <h4 className={styles.line}>
          {TITLE} <BetaBadge />
        </h4>
        <p className={styles.info}>
          {translateWithNodes(
            k.aiFeatures_llmProvider_admin_info,
            <ExternalTextLink
              key="agreement"
              to={t(k.global_link_data_processing_agreement)}
              linkStyle={LinkStyle.INLINE}
            >
              {t(k.global_link_data_processing_agreement_description)}
            </ExternalTextLink>,
          )}
        </p>
        <Select value={provider} onChange={(chosen) => confirmChange(chosen as LlmProvider)}>
          <Select.Trigger ariaLabel={TITLE}>
            <LlmProviderSelectItem {...LLM_PROVIDERS[provider]} />
          </Select.Trigger>
          <Select.List>
            {Object.entries(LLM_PROVIDERS).map(([id, option]) => (
              <Select.List.Item key={id} value={id}>
                <LlmProviderSelectItem {...option} />
              </Select.List.Item>
            ))}
          </Select.List>
        </Select>
      </div>
      <Divider />
    </>
  );
}

/**
 * Serves the trigger and the options alike. The texts are translated here, at render, because
 * `LLM_PROVIDERS` holds just their keys.
 */
const LlmProviderSelectItem = ({ Icon, title, description }: (typeof LLM_PROVIDERS)[LlmProvider]) => (
  <span className={styles.line}>
    <Icon />
    {t(title)} <span className={styles.origin}>{t(description)}</span>
  </span>
);
