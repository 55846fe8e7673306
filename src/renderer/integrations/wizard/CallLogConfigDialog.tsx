/*
 * Asks for the call-logging settings of one or more CRMs, step by step, and saves them together at
 * the end. The wizard copies the proposed settings into its own state, each step replaces its own
 * entry there, and the last step hands the whole array to the save hook, which closes the dialog
 * on success. After that copy the live proposal only serves to notice that there is nothing left
 * to ask.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { k, t } from '@/i18n';
import { useCurrentUser, useDialogState, useIntegrationsState } from '@/renderer/store';
import {
  Button,
  ButtonType,
  DialogShell,
  type DialogViewProps,
  Divider,
  ignoreRepeatClick,
  SettingsCard,
  Skeleton,
  useDialogTitleId,
} from '@/renderer/ui';
import { DefaultEntityTypesSetting, SummaryAutoPushSetting } from '../settings/CallLoggingSettings';
import { IntegrationLogo } from '../settings/IntegrationMarks';
import styles from './CallLogConfigDialog.module.css';
import { type CallLogConfigSuggestion, useCallLogConfigSuggestions } from './useCallLogConfigSuggestions';
import { useSaveCallLogConfig } from './useSaveCallLogConfig';

/**
 * The shell gets this name, and the dialog state reports it while the dialog closes. Both uses
 * must agree for the closing animation to run.
 */
const TYPE = 'call-log-config';

/** Walks through the call-logging settings of the CRMs that aren't set up yet, one step for each. */
export function CallLogConfigDialog({ closeDialog }: DialogViewProps) {
  const { isAnimatingOut } = useDialogState();
  return (
    <DialogShell type={TYPE} animatingOut={isAnimatingOut === TYPE} canCancel={false}>
      <Wizard closeDialog={closeDialog} />
    </DialogShell>
  );
}

function Wizard({ closeDialog }: DialogViewProps) {
  const { suggestedChanges } = useCallLogConfigSuggestions();
  const { save, isSaving } = useSaveCallLogConfig(closeDialog);
  // The initial value is read on the first render only, so later changes of the proposal don't
  // overwrite what the user has chosen.
  const [choices, setChoices] = useState(suggestedChanges);
  const [index, setIndex] = useState(0);
  // After a reload the dialog is there before the CRMs. Once it has steps they stay: saving empties the proposal.
  if (choices.length === 0 && suggestedChanges.length > 0) setChoices(suggestedChanges);
  // An empty proposal says nothing while the connected CRMs are being fetched, nor during a save.
  // The save hook leaves isSaving set after a success and closes the dialog itself, so the effect
  // below doesn't close it a second time.
  const { isConnectedIntegrationsFetching } = useIntegrationsState();
  // Another window may have been answered first, or the last of these CRMs is gone.
  const hasNothingToAsk = !isConnectedIntegrationsFetching && !isSaving && suggestedChanges.length === 0;
  // Reads the latest closeDialog without being a dependency, so a new function from the parent
  // doesn't run the effect again.
  const leave = useEffectEvent(closeDialog);
  useEffect(() => {
    if (hasNothingToAsk) leave();
  }, [hasNothingToAsk]);

  // Undefined until the first choices arrive; the skeletons stand in for the step until then.
  const choice = choices[index];
  const crm = choice?.supportedIntegration;
  // Without choices this compares 0 with -1 and is false, so the button reads Next and goOn does
  // nothing. With two choices, index 0 moves on and index 1 saves.
  const isLast = index === choices.length - 1;
  // On the first step this closes the dialog and drops the choices. No CRM is marked as configured
  // on this way out.
  const goBack = () => (index > 0 ? setIndex(index - 1) : closeDialog());
  const goOn = () => (isLast ? void save(choices) : choice && setIndex(index + 1));

  return (
    <div className={styles.wizard}>
      <header className={styles.header}>
        <h2 id={useDialogTitleId()} className={styles.title}>
          {t(k.callLogConfigDialog_title)}
        </h2>
        <p>{t(k.callLogConfigDialog_description)}</p>
      </header>
      <Divider />
      {/* Each step starts at its top. */}
      <div key={crm?.name} className={styles.step} inert={isSaving}>
        {choice ? (
          <Step choice={choice} onChange={(changed) => setChoices(choices.with(index, changed))} />
        ) : (
          <>
            <Skeleton type="text" height={25} />
            <Skeleton type="block" height={294} />
          </>
        )}
      </div>
      {/* Both buttons change their meaning with the step, so a double click counts once. */}
      <footer className={styles.footer}>
        <span role="status" className={styles.counter}>
          {choices.length > 1 && t(k.callLogConfigDialog_step_counter, index + 1, choices.length)}
          <span className="sr-only"> {crm?.displayName}</span>
        </span>
        <Button buttonType={ButtonType.QUIET} disabled={isSaving} onClick={ignoreRepeatClick(goBack)}>
          {t(index > 0 ? k.global_button_back_label : k.global_button_showLater_label)}
        </Button>
        <Button buttonType={ButtonType.PRIMARY} loading={isSaving} onClick={ignoreRepeatClick(goOn)}>
          {t(isLast ? k.callLogConfigDialog_savebutton : k.global_button_next_label)}
        </Button>
      </footer>
    </div>
  );
}

type StepProps = { choice: CallLogConfigSuggestion; onChange: (choice: CallLogConfigSuggestion) => void };

/**
 * Keeps no state of its own: an edit hands a whole new choice to the wizard, which puts it into a
 * copy of the array at the current index. The summary switch replaces integrationConfiguration
 * entirely, which loses nothing only as long as that object has a single field.
 */
function Step({ choice, onChange }: StepProps) {
  const { hasCallSummary } = useCurrentUser();
  const integration = choice.supportedIntegration;
  return (
    <>
      <h3 className={styles.crm}>
        <IntegrationLogo integration={integration} size={24} />
        {integration.displayName}
      </h3>
      <SettingsCard key={integration.name}>
        <DefaultEntityTypesSetting
          integration={integration}
          chosen={choice.defaultEntityTypes}
          onChange={(defaultEntityTypes) => onChange({ ...choice, defaultEntityTypes })}
          showDefaultEntitiesWarning
        />
        <Divider />
        <SummaryAutoPushSetting
          integrationName={integration.name}
          isEnabled={choice.integrationConfiguration.summaryAutoPushEnabled}
          hasCallSummary={!!hasCallSummary}
          onChange={(summaryAutoPushEnabled) =>
            onChange({ ...choice, integrationConfiguration: { summaryAutoPushEnabled } })
          }
        />
      </SettingsCard>
    </>
  );
}
