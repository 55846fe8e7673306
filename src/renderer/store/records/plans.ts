import type { PlanDocument } from '@/renderer/data';

export const planHasGrant = (plan: PlanDocument, grant: string): boolean => plan.grants.includes(grant);
