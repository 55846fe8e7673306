/*
 * Shows the menu behind the user's avatar: the own profile and status on top, then links, dialogs
 * and the sign-out. AvatarMenu reads the account from the store and passes close on to Entries,
 * which calls it after opening a dialog or once the sign-out question is settled. Entry and
 * LinkEntry give buttons and external links the same look.
 */
import type { ReactNode } from 'react';
import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import { useWebuserStatus } from '@/renderer/contacts/colleagueStatus';
import { amplitudeTrack } from '@/renderer/core/analytics';
import { logout } from '@/renderer/core/auth';
import { appLogger } from '@/renderer/core/logging';
import { getWebAddress } from '@/renderer/core/paths';
import { PlatformBridge } from '@/renderer/core/platform';
import { getAppBaseUrl } from '@/renderer/data';
import {
  askBeforeSignOut,
  showDialog,
  useAppDispatch,
  useAppSelector,
  useCurrentUser,
  useHasMigrated,
} from '@/renderer/store';
import { Divider, ExternalTextLink, FeatureHint, NotificationTone, useSnackbar } from '@/renderer/ui';
import styles from './AvatarMenu.module.css';
import { DndSwitch } from './DndSwitch';
import { OwnProfile } from './OwnProfile';
import { StatusNoteInput } from './StatusNoteInput';
import { joinTestPool, useCanJoinTestPool } from './testPool';

/**
 * The menu can't close itself; whoever shows it passes the way to do so.
 */
type AvatarMenuProps = { close: () => void };

export function AvatarMenu({ close }: AvatarMenuProps) {
  const status = useWebuserStatus(useCurrentUser().webUserId);
  // Undefined while there is no account. The switch and the note wait for it together, as the note
  // can't be drawn without an id.
  const accountId = useAppSelector(({ account }) => account.account?.id);
  const hasMigrated = useHasMigrated();

  return (
    <div className={styles.menu}>
      <div className={styles.status}>
        <OwnProfile status={status} />
        {hasMigrated && (
          <FeatureHint
            id="account-migration-dnd-hint"
            isFloating={false}
            headline={t(k.global_featureHint_zelpbx_migration_dnd_headline)}
            description={t(k.global_featureHint_zelpbx_migration_dnd_description)}
          />
        )}
        {accountId && (
          <>
            <DndSwitch />
            <StatusNoteInput accountId={accountId} />
          </>
        )}
      </div>
      <Divider className={styles.divider} />
      <Entries close={close} />
    </div>
  );
}

/**
 * The links and the test pool entry get no close, so a click on them doesn't close the menu from
 * here.
 */
function Entries({ close }: AvatarMenuProps) {
  const dispatch = useAppDispatch();
  const { showSnackbar } = useSnackbar();
  const canJoinTestPool = useCanJoinTestPool();
  // Each platform other than the desktop counts as a browser. Only there do the download and the
  // webphone make sense, so both entries hang on this flag.
  const isInBrowser = PlatformBridge.platform() !== 'desktop';

  // Takes only dialogs that open without params, as nothing but the type is sent.
  function openDialog(type: 'feedback' | 'settings') {
    dispatch(showDialog({ type }));
    // The dialog gives the focus back to where it was: to the menu's button, as the entry is gone by then.
    close();
  }
  // Handed to askBeforeSignOut as a callback and not run by the click itself. It returns nothing,
  // so a failed logout has to be caught here: no caller could see it.
  const endSession = () =>
    void logout().catch((error) => {
      // The error goes to the log in full, while the snackbar keeps to a general text.
      appLogger.error('Could not logout user', error);
      showSnackbar(t(k.global_notification_errorSomethingWentWrong), NotificationTone.CRITICAL);
    });
  // askBeforeSignOut decides whether endSession runs. The menu closes when the dispatched promise
  // resolves; endSession gives back no promise, so that can't be a wait for the logout itself.
  function signOut() {
    // The question that may come leads back to where it was opened.
    void dispatch(askBeforeSignOut(endSession)).then(close);
  }

  return (
    <>
      {isInBrowser && (
        <a className={styles.entry} href={t(k.global_appDownload_link_href)} target="_blank" rel="noreferrer">
          <div className={styles.appIcon} />
          <span>{t(k.global_appDownload_link_label)}</span>
          <Icons.Download />
        </a>
      )}
      <LinkEntry
        to={getWebAddress('appHelp')}
        icon={<Icons.Help size={20} />}
        label={t(k.avatarMenu_externalLink_helpCenter_label)}
        onClick={() => amplitudeTrack({ name: 'Avatar Menu Help Center Button Clicked' })}
      />
      <LinkEntry
        to={getWebAddress('featureRequests')}
        icon={<Icons.Products size={20} />}
        label={t(k.avatarMenu_externalLink_featureRequest_label)}
        onClick={() => amplitudeTrack({ name: 'Avatar Menu Feature Request Button Clicked' })}
      />
      {canJoinTestPool && (
        <Entry
          icon={<Icons.Labs size={20} />}
          label={t(k.global_button_testpool_label)}
          onClick={joinTestPool}
        />
      )}
      {isInBrowser && (
        <LinkEntry
          to={`${getAppBaseUrl()}/phone/phone`}
          icon={<Icons.Headset size={20} />}
          label={t(k.global_button_webphone_label)}
          onClick={() => amplitudeTrack({ name: 'Avatar Menu Webphone Button Clicked' })}
        />
      )}
      <Entry
        icon={<Icons.Feedback size={20} />}
        label={t(k.global_button_feedback)}
        hasArrow
        onClick={() => openDialog('feedback')}
      />
      <Divider className={styles.divider} />
      <Entry
        icon={<Icons.Edit size={20} />}
        label={t(k.global_button_goToSettings_label)}
        hasArrow
        onClick={() => openDialog('settings')}
      />
      <Entry icon={<Icons.SignOut size={20} />} label={t(k.global_button_signout_label)} onClick={signOut} />
    </>
  );
}

/**
 * Shared by buttons and links. For a button onClick is the whole action, for a link it runs in
 * addition to the navigation and serves for tracking.
 */
type EntryProps = { icon: ReactNode; label: string; onClick: () => void };

/**
 * The arrow marks the entries that lead on to a dialog. data-cy holds the translated label, so a
 * test that selects by it depends on the language and breaks when the text changes.
 */
const Entry = ({ icon, label, hasArrow, onClick }: EntryProps & { hasArrow?: boolean }) => (
  <button type="button" className={styles.entry} data-cy={label} onClick={onClick}>
    {icon}
    <span>{label}</span>
    {hasArrow && <Icons.NavigateNext />}
  </button>
);

/**
 * Has no data-cy and no arrow, unlike Entry. The address decides where it leads, so onClick must
 * not navigate as well.
 */
const LinkEntry = ({ to, icon, label, onClick }: EntryProps & { to: string }) => (
  <ExternalTextLink to={to} className={styles.entry} onClick={onClick}>
    {icon}
    <span>{label}</span>
  </ExternalTextLink>
);
