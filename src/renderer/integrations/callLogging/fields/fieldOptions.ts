/*
 * Turns the field descriptions that the integration service returns for a CRM into options for the
 * selects of the call log views. The two hooks cache their answers per integration through React
 * Query and pass them to toOptions, which keeps the CRM's key as id and swaps the label for a
 * translation if one is found. Until data arrives the options are undefined, so callers need a
 * default.
 */
import { useQuery } from '@tanstack/react-query';
import { findTranslation, k, t } from '@/i18n';
import { integrationPlatformService } from '@/renderer/core/crm/integrationPlatformService';
import type { FieldDescription } from '@/renderer/data';

const STALE_AFTER_MS = 10 * 60_000;

/** A CRM's words are translated where the text table knows them. */
const toOptions = (description: FieldDescription | undefined, keyPrefix: string) =>
  description?.options?.map(({ key, label }) => {
    // Spaces and hyphens are dropped to form the key: a label "Follow-up call" is looked up as the
    // prefix plus "Followupcall".
    const entry = findTranslation(keyPrefix + label.replace(/[ -]/g, ''));
    return { id: key, displayValue: entry ? t(entry) : label };
  });

export function useCallOutcomeOptions(integrationName: string) {
  const { data, isLoading, isError, refetch } = useQuery({
    queryKey: ['outcomeOptions', integrationName],
    queryFn: () => integrationPlatformService.getCallLogOutcomeOptions(integrationName),
    staleTime: STALE_AFTER_MS,
  });
  const outcomeOptions = toOptions(data, `global_integration_${integrationName}_callOutcome_option_`);
  return { outcomeOptions, outcomeLabel: data?.label, isLoading, isError, refetch };
}

export function useTaskTypeOptions(integrationName: string) {
  const { data, isLoading, isError, refetch } = useQuery({
    queryKey: ['taskOptions', integrationName],
    queryFn: () => integrationPlatformService.getTaskTypeOptions(integrationName),
    staleTime: STALE_AFTER_MS,
  });
  const taskTypeOptions = toOptions(data, `global_integration_${integrationName}_followUp_typeOption_`);
  return { taskTypeOptions, isLoading, isError, refetch };
}

export const getTaskTypeLabel = (integrationName: string): string =>
  t(
    findTranslation(`callLogging_slideOver_followUp_label_${integrationName}`) ??
      k.callLogging_slideOver_task_label,
  );
