/*
 * Turns a permission state into a labelled badge; whatever isn't 'granted' gets the error look.
 */
import { k, t } from '@/i18n';
import { Badge } from '@/renderer/ui';

export const PermissionStatusBadge = ({ permission }: { permission: 'granted' | 'denied' }) =>
  permission === 'granted' ? (
    <Badge type="connected" label={t(k.setup_audioSettings_permissionStatus_badge_granted)} />
  ) : (
    <Badge type="error" label={t(k.setup_audioSettings_permissionStatus_badge_denied)} />
  );
