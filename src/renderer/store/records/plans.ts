/*
 * Tells whether a plan's own list contains a given grant.
 */
import type { PlanDocument, PlanGrant } from '@/renderer/data';

export const planHasGrant = (plan: PlanDocument, grant: PlanGrant): boolean => plan.grants.includes(grant);
