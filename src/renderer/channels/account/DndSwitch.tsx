/*
 * Shows the do-not-disturb switch and hides from it which PBX the account uses. The flag hasZelPbx
 * decides where the state is read, where a change is written and which texts appear, so these
 * choices have to stay in step. A change goes through an optimistic value to setDoNotDisturb.
 */
import { k, t } from '@/i18n';
import { SolidIcons } from '@/renderer/assets/icons';
import {
  isSharedChannel,
  useAccountFeatureFlags,
  useAppSelector,
  useCurrentUser,
  useWebuser,
} from '@/renderer/store';
import { Switch, Tooltip, useOptimisticValue } from '@/renderer/ui';
import styles from './DndSwitch.module.css';
import { setDoNotDisturb } from './setDoNotDisturb';

export function DndSwitch() {
  const user = useCurrentUser();
  const hasZelPbx = !!useAccountFeatureFlags().hasZelPbx;
  // May be undefined, in which case the zel state below reads as not disturbed-off, that is,
  // false.
  const webuser = useWebuser(user.webUserId);
  // During a call the status tells of the call alone.
  const isZelDnd = webuser?.zelPbxStatus === 'DND' || !!webuser?.dnd?.isActive;
  const hasSharedChannels = useAppSelector(({ account }) => account.channels.some(isSharedChannel));
  const isSentToTeams = useAppSelector((state) => state.user.hasMicrosoftPresenceConnector);
  // The setter takes availability, the opposite of the switch: turning it on passes false, which
  // setDoNotDisturb turns back into an active DND.
  const [isDnd, setIsDnd] = useOptimisticValue(
    hasZelPbx ? isZelDnd : user.isDnd,
    (value) => setDoNotDisturb(user.id, !value, hasZelPbx, user.webUserId),
    { logMessage: 'Could not toggle DND' },
  );

  const label = (
    <span className={styles.label}>
      {t(hasZelPbx ? k.global_zelPbx_button_busy_label : k.global_button_busy_label)}
      {isSentToTeams && (
        <Tooltip content={t(k.global_toolTip_microsoftTeamsSyncing_text)} usePortal>
          <SolidIcons.MsTeams size={16} />
        </Tooltip>
      )}
    </span>
  );
  return (
    <div className={styles.box} data-checked={isDnd || undefined}>
      <Switch
        data-dnd-switch=""
        className={styles.switch}
        checked={isDnd}
        onChange={setIsDnd}
        label={label}
        subline={t(getDndSubline(hasZelPbx, hasSharedChannels))}
      />
    </div>
  );
}

function getDndSubline(hasZelPbx: boolean, hasSharedChannels: boolean) {
  // Shared channels make no difference to the text here; they are looked at for the classic PBX
  // alone.
  if (hasZelPbx) return k.global_zelPbx_button_busyWithChannels_subline;
  return hasSharedChannels ? k.global_button_busyWithChannels_subline : k.global_button_busy_subline;
}
