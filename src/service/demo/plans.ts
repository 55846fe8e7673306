/*
 * Builds the four plans from the catalogue of integrations and lists of grants. createPlan turns
 * the id into access: FREE gets the integrations not marked premium and may only read contacts
 * through them, while the others get the whole catalogue for all four uses.
 */
import { BUILTIN_INTEGRATION_CATALOGUE } from '@/renderer/data/integrationCatalogue';
import type { PlanDocument } from './records';

const ALL = BUILTIN_INTEGRATION_CATALOGUE.map(({ name }) => name);
const FREE_ONES = BUILTIN_INTEGRATION_CATALOGUE.filter(({ isPremium }) => !isPremium).map(({ name }) => name);

/**
 * Without callBoosts a plan has no quotas at all, as with FREE and TEST; a 0 would still make a
 * quota, with the limit 0.
 */
const createPlan = (
  id: PlanDocument['id'],
  name: string,
  grants: string[],
  callBoosts?: number,
): PlanDocument => {
  const integrations = id === 'FREE' ? FREE_ONES : ALL;
  return {
    id,
    displayName: { DE: name, EN: name },
    allowedIntegrations: integrations,
    grants,
    integrationGrants: {
      CONTACT_READ: integrations,
      CONTACT_WRITE: id === 'FREE' ? [] : ALL,
      CALL_EVENT: id === 'FREE' ? [] : ALL,
      TASK: id === 'FREE' ? [] : ALL,
    },
    quotas: callBoosts === undefined ? undefined : [{ grant: 'CALL_BOOSTS', limit: callBoosts }],
  };
};

const TIER_A = ['NOISE_SUPPRESSION', 'CALL_BOOSTS', 'CALL_AI_FEATURES', 'VOICE_MEMO'];

export const PLANS: readonly PlanDocument[] = [
  createPlan('FREE', 'Free', []),
  createPlan('PREMIUM_TIER_A', 'Pro', TIER_A, 100),
  createPlan('PREMIUM_TIER_B', 'Business', [...TIER_A, 'LABS_FEATURES', 'CONTACT_CENTER_ANALYTICS'], 500),
  createPlan('TEST', 'Test', [...TIER_A, 'LABS_FEATURES', 'CONTACT_CENTER_ANALYTICS']),
];
