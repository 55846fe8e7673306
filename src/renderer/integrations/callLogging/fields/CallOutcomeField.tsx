/*
 * Shows the input for a call's outcome that fits the features of the integration. The value lives
 * in the session, and both the select and the text input write to it through setOutcome. Options
 * are requested only when the select is rendered, because the hook for them sits in OutcomeSelect.
 */
import { k, t } from '@/i18n';
import { LoadError } from '@/renderer/ai/shared/LoadError';
import type { SupportedIntegration } from '@/renderer/data';
import type { CallLogSession } from '@/renderer/store';
import { Select, Skeleton, TextInput } from '@/renderer/ui';
import { useSessionState } from '../useCallLogSession';
import { useCallOutcomeOptions } from './fieldOptions';

type CallOutcomeFieldProps = { session: CallLogSession; integration: SupportedIntegration };

/** How the call went, as the CRM wants it: one of its options, a free text, or not at all. */
export function CallOutcomeField({ session, integration }: CallOutcomeFieldProps) {
  const outcome = useSessionState(session, 'outcome');
  const isLoading = useSessionState(session, 'noteLoading');
  const setOutcome = (value: string) => session.setOutcome(value);
  // The select wins where an integration lists both features.
  const isSelect = integration.features.includes('EVENT_CALL_OUTCOME_SELECT');
  // Checked before the loading state, so an integration without outcomes never flashes a skeleton.
  if (!isSelect && !integration.features.includes('EVENT_CALL_OUTCOME_FREETEXT')) return null;
  if (isLoading) return <Skeleton type="text" height={60} />;
  if (isSelect)
    return <OutcomeSelect integrationName={integration.name} outcome={outcome} onChange={setOutcome} />;
  const placeholder = t(k.callLogging_slideOver_callOutcome_textInput_placeholder);
  return (
    <TextInput value={outcome} onChange={setOutcome} placeholder={placeholder} ariaLabel={placeholder} />
  );
}

type OutcomeSelectProps = { integrationName: string; outcome: string; onChange: (outcome: string) => void };

/**
 * A component of its own so that its hook isn't run for free-text integrations.
 */
function OutcomeSelect({ integrationName, outcome, onChange }: OutcomeSelectProps) {
  const { outcomeOptions, outcomeLabel, isLoading, isError, refetch } =
    useCallOutcomeOptions(integrationName);
  if (isLoading) return <Skeleton type="text" height={60} />;
  // Comes before the check for an empty list. Otherwise a failed request without options would
  // make the field vanish instead of offering a retry.
  if (isError) return <LoadError onRetry={() => void refetch()} />;
  if (!outcomeOptions?.length) return null;
  // The session holds the option's id, not its text. If the stored id is no longer offered, say c
  // among a and b, the select gets null and shows the placeholder, while the session keeps c until
  // the user picks something else.
  const chosen = outcomeOptions.find(({ id }) => id === outcome);
  const placeholder = t(k.callLogging_slideOver_callOutcome_selectInput_placeholder);
  return (
    <Select value={chosen?.id ?? null} onChange={onChange}>
      <Select.Trigger label={outcomeLabel} ariaLabel={placeholder} placeholder={placeholder}>
        {chosen?.displayValue}
      </Select.Trigger>
      <Select.List>
        {outcomeOptions.map(({ id, displayValue }) => (
          <Select.List.Item key={id} value={id}>
            {displayValue}
          </Select.List.Item>
        ))}
      </Select.List>
    </Select>
  );
}
