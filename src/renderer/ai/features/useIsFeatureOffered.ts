/*
 * Decides which features to offer by admin role and PBX.
 */
import { useAccountFeatureFlags, useCurrentUser, useIsAdmin } from '@/renderer/store';
import type { AiFeatureDefinition } from './aiFeatures';

/** Whether the user's role and PBX allow a feature. */
export function useIsFeatureOffered(): (feature: AiFeatureDefinition) => boolean {
  const isAdmin = useIsAdmin(useCurrentUser().webUserId);
  const ownPbx = useAccountFeatureFlags().hasZelPbx ? 'zel' : 'classic';
  // The default makes a feature without a `pbx` match either one.
  return ({ adminOnly, pbx = ownPbx }) => (isAdmin || !adminOnly) && pbx === ownPbx;
}
