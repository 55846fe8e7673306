/*
 * Answers what integrations can do and builds the list the settings show. Supported integrations
 * describe abilities, connected ones the state of an account, and the two are matched by name. The
 * functions are pure: they return new lists and leave their arguments as they are.
 * `visibleIntegrations` brings the pieces together by filtering the supported ones, attaching
 * connection and grants, and sorting by `rank`.
 */
import type {
  ConnectedIntegration,
  IntegrationFeature,
  IntegrationGrant,
  PlanDocument,
  SupportedIntegration,
} from '@/renderer/data';

type Named = { name: string };

// ---------- Look-ups over lists ----------

export const findIntegrationByName = <T extends Named>(integrations: readonly T[], name: string) =>
  integrations.find((integration) => integration.name === name);

const findMatchingIntegration = <T extends Named>(integrations: readonly T[], { name }: Named) =>
  findIntegrationByName(integrations, name);

const findIntegrationLike = <T extends Named>(integration: Named, integrations: readonly T[]) =>
  findMatchingIntegration(integrations, integration);

const integrationNames = (integrations: readonly Named[]): string[] => integrations.map(({ name }) => name);

/**
 * One of these is enough to count as call logging; `canLogCalls` is stricter and asks for
 * `EVENT_CALL_INTEGRATION_ENTITIES_CREATE` itself.
 */
const CALL_LOGGING_FEATURES: readonly IntegrationFeature[] = [
  'EVENT_CALL_INTEGRATION_ENTITIES_CREATE',
  'EVENT_CALL_INTEGRATION_ENTITIES',
  'EVENT_CALL_INTEGRATION_ENTITIES_UPDATE',
];

export const callLoggingIntegrationNames = (integrations: readonly SupportedIntegration[]): string[] =>
  integrationNames(
    integrations.filter(({ features }) =>
      CALL_LOGGING_FEATURES.some((feature) => features.includes(feature)),
    ),
  );

/** Whether a CRM was connected or removed, or reports newer contacts. */
export function haveIntegrationContactsChanged(
  now: readonly ConnectedIntegration[],
  before: readonly ConnectedIntegration[],
): boolean {
  // The same list object can't hold a change, which spares the search below.
  if (now === before) return false;
  // Compares milliseconds, because two timestamp objects for the same moment aren't equal under
  // `!==`. Without a date the result is undefined, and two such results count as unchanged.
  const changedAt = (integration: ConnectedIntegration | undefined) =>
    integration?.lastContactChangeAt?.toMillis();
  // A different length settles it. With equal lengths each entry is looked up by id in the old
  // list: 1000 before and 2000 now means changed, whatever the order of the lists.
  return (
    now.length !== before.length ||
    now.some(
      (integration) => changedAt(integration) !== changedAt(before.find(({ id }) => id === integration.id)),
    )
  );
}

// ---------- Questions about one integration ----------

export const integrationHasGrant = (
  name: string,
  grant: IntegrationGrant,
  grantedFeaturesByIntegration: Record<string, string[]>,
): boolean => grantedFeaturesByIntegration[name]?.includes(grant) ?? false;

/** Whether a part of a call log can still be changed once the CRM has it. */
export function isCallLogFieldEditable(
  integrations: readonly SupportedIntegration[],
  integrationName: string | undefined,
  field: 'associations' | 'note',
): boolean {
  // An unknown integration ends up with no features, so its note is editable and its associations
  // aren't.
  const features = findIntegrationByName(integrations, integrationName ?? '')?.features ?? [];
  if (features.includes('EVENT_CALL_INTEGRATION_ENTITIES_UPDATE')) return true;
  // Without the update feature, associations are fixed. A note is fixed too once the integration
  // creates entries: with `EVENT_CALL_INTEGRATION_ENTITIES_CREATE` alone both fields give false.
  return field !== 'associations' && !features.includes('EVENT_CALL_INTEGRATION_ENTITIES_CREATE');
}

/** The display names of the connected CRMs that don't know first and last names apart. */
export function getFullNameOnlyIntegrationNames(
  connected: readonly Named[],
  supported: readonly SupportedIntegration[],
): string[] {
  // A connected integration that isn't among the supported ones yields an empty list, which
  // `flatMap` drops.
  const names = connected
    .flatMap(({ name }) => findIntegrationByName(supported, name) ?? [])
    .filter(
      ({ contactAttributes: attributes }) =>
        attributes.includes('FULL_NAME') &&
        !attributes.includes('FIRST_NAME') &&
        !attributes.includes('LAST_NAME'),
    )
    .map(({ displayName }) => displayName);
  // Several connections can lead to the same display name; it is listed once, at its first place.
  return [...new Set(names)];
}

export const canLogCalls = ({ features }: SupportedIntegration): boolean =>
  features.includes('EVENT_CALL_INTEGRATION_ENTITIES_CREATE');

/** The dark logo stands on the light theme. */
export const integrationLogoForTheme = ({ logo }: SupportedIntegration, theme: string): string | undefined =>
  (theme === 'light' ? logo.dark : logo.light) || undefined;

/**
 * Both conditions count: an integration that lists `account_url` but doesn't use OAuth gives false
 * here.
 */
export const needsAccountUrl = ({ isOAuth, configurationValues }: SupportedIntegration): boolean =>
  isOAuth && configurationValues.includes('account_url');

/**
 * Takes the names first and returns the test for one integration, so it can be handed straight to
 * `some`. A name in the list counts as pending even before `syncInfo` reports progress.
 */
export const isIntegrationPending =
  (pendingNames: readonly string[]) =>
  ({ name, syncInfo }: Pick<ConnectedIntegration, 'name' | 'syncInfo'>): boolean =>
    pendingNames.includes(name) || syncInfo?.state === 'IN_PROGRESS';

export const isAnyIntegrationSyncing = (
  connected: readonly ConnectedIntegration[],
  pendingNames: readonly string[],
): boolean => connected.some(isIntegrationPending(pendingNames));

export const toggleListValue = <T>(list: readonly T[], value: T, add: boolean): T[] => {
  // The set keeps the order and prevents duplicates: adding `b` to `[a, b]` gives `[a, b]`,
  // removing `a` gives `[b]`. Removing a value that isn't there changes nothing.
  const values = new Set(list);
  if (add) values.add(value);
  else values.delete(value);
  return [...values];
};

// ---------- What the settings list ----------

export type IntegrationRenderInfo = {
  /**
   * The id of the supported integration, so it is there even when nothing is connected.
   */
  id: string;
  integration: SupportedIntegration;
  connectedIntegration?: ConnectedIntegration;
  /** The plan's grants that cover it. */
  features: string[];
};

/**
 * A higher number comes first. The checks run from the strongest down, so a connected integration
 * gets 4 even if it can do less than an unconnected one with `TASK_CREATE`, which gets 3.
 */
function rank({ integration, connectedIntegration }: IntegrationRenderInfo): number {
  if (connectedIntegration) return 4;
  if (integration.features.includes('TASK_CREATE')) return 3;
  return integration.features.includes('EVENT_CALL_INTEGRATION_ENTITIES_CREATE') ? 2 : 1;
}

/** Connected ones first, then those that can do most, each by name. */
export function visibleIntegrations(
  supported: readonly SupportedIntegration[],
  connected: readonly ConnectedIntegration[],
  { isTestAccount }: { isTestAccount: boolean | null },
  plan: Pick<PlanDocument, 'integrationGrants'> | null | undefined,
): IntegrationRenderInfo[] {
  // Pairs of a grant and the integration names it covers. With `{ g: ['A', 'B'] }` integration `A`
  // gets `features: ['g']`; without a plan the list stays empty, but the integrations are still
  // shown.
  const grants = Object.entries(plan?.integrationGrants ?? {});
  return supported
    .filter(({ name }) => name !== 'PARLONA' || isTestAccount)
    .filter(({ isEnabled, isTestAccountOnly }) => (isTestAccountOnly ? isTestAccount : isEnabled))
    .map((integration) => ({
      id: integration.id,
      integration,
      connectedIntegration: findIntegrationLike(integration, connected),
      features: grants.filter(([, names]) => names.includes(integration.name)).map(([grant]) => grant),
    }))
    .sort((a, b) => rank(b) - rank(a) || a.integration.displayName.localeCompare(b.integration.displayName));
}
