/*
 * A popover with shortcuts for testing: navigation, notifications, logs, dialogs and debug
 * switches. The outer component decides whether the menu exists at all and keeps the audio debug
 * state; the list inside reads the account, the store and the channel switch for itself. Its
 * entries share one button component. Going to the setup is the entry that closes the popover
 * itself.
 */
import { type ReactNode, useState } from 'react';
import { type IconComponent, Icons } from '@/renderer/assets/icons';
import { isLocalAudioDebugEnabled, setLocalAudioDebugEnabled } from '@/renderer/core/localAudioDebug';
import { routePaths } from '@/renderer/core/paths';
import { PlatformBridge } from '@/renderer/core/platform';
import {
  showDialog,
  useAccountFeatureFlags,
  useAppDispatch,
  useFeatureFlags,
  useGuardedNavigate,
} from '@/renderer/store';
import { Button } from '../controls/button/Button';
import { ButtonSize, ButtonType } from '../controls/button/buttonTypes';
import { FloatingPopover } from '../controls/popover/FloatingPopover';
import { NotificationTone } from '../notices/NotificationTone';
import { useSnackbar } from '../notices/SnackbarContext';
import { clearLocalStorage } from './clearLocalStorage';
import styles from './DevOptionsMenu.module.css';
import { isShowingAllChannels, toggleShowAllChannels } from './showAllChannels';

/** Shortcuts for developers and testers, for test accounts only and in English only. */
export function DevOptionsMenu() {
  const { isTestAccount } = useFeatureFlags();
  // The function is passed, not called, so React reads the stored flag once, on mount. The state
  // is a copy that makes the entry's icon and text change.
  const [isAudioDebugOn, setIsAudioDebugOn] = useState(isLocalAudioDebugEnabled);
  // The comparison also hides the menu while the flag is undefined. It stands below the hooks,
  // which must run on every render.
  if (isTestAccount !== true) return null;

  // Flips the flag itself and then the copy. Changing just the flag would leave the old wording on
  // screen, as nothing here would render again.
  function toggleAudioDebug() {
    setLocalAudioDebugEnabled(!isLocalAudioDebugEnabled());
    setIsAudioDebugOn(!isAudioDebugOn);
  }

  return (
    <FloatingPopover
      ariaLabel="Dev Options"
      offset={4}
      padding={12}
      className={styles.menu}
      popoverClassName={styles.panel}
      renderTrigger={(setReference, triggerProps) => (
        <button type="button" ref={setReference} className={styles.trigger} {...triggerProps}>
          XW Menu
        </button>
      )}
      content={(close) => (
        <DevOptions close={close} isAudioDebugOn={isAudioDebugOn} toggleAudioDebug={toggleAudioDebug} />
      )}
    />
  );
}

/**
 * The audio state comes from the parent, so it doesn't depend on how long the popover's content
 * stays mounted.
 */
type DevOptionsProps = {
  close: () => void;
  isAudioDebugOn: boolean;
  toggleAudioDebug: () => void;
};

function DevOptions({ close, isAudioDebugOn, toggleAudioDebug }: DevOptionsProps) {
  const { hasZelPbx } = useAccountFeatureFlags();
  const dispatch = useAppDispatch();
  const navigate = useGuardedNavigate();
  const showTestSnackbars = useTestSnackbars();
  const isShowingAll = isShowingAllChannels();

  // Closes the popover first, so it isn't left open over the page that follows.
  function goToSetup() {
    close();
    navigate(routePaths.setupStart, false);
  }

  // The heading tells the tester which PBX the account uses. Both switches word their entry as the
  // action to come: while audio debug is on, it offers to disable it.
  return (
    <>
      <span className={styles.label}>{hasZelPbx ? 'ZelPBX' : 'ClassicPBX'}</span>
      <DevOption icon={Icons.NavigateNext} onClick={goToSetup}>
        Navigate to Setup
      </DevOption>
      <DevOption
        icon={Icons.CallIncoming}
        onClick={() =>
          PlatformBridge.notification.incomingCall({ id: 'test', title: 'title', message: 'message' })
        }
      >
        Show Incoming Call Notification
      </DevOption>
      <DevOption icon={Icons.Delete} onClick={clearLocalStorage}>
        Clear localStorage
      </DevOption>
      <DevOption icon={Icons.Download} onClick={PlatformBridge.exportLog}>
        Download Logs
      </DevOption>
      <DevOption icon={Icons.Critical} onClick={PlatformBridge.showCrashWindow}>
        Show Crash Window
      </DevOption>
      <DevOption icon={Icons.Edit} onClick={() => dispatch(showDialog({ type: 'call-log-config' }))}>
        Show Call Log Config Dialog
      </DevOption>
      <DevOption icon={Icons.Announcement} onClick={showTestSnackbars}>
        Show Snackbar
      </DevOption>
      <DevOption icon={isShowingAll ? Icons.Hide : Icons.Show} onClick={toggleShowAllChannels}>
        {isShowingAll ? 'Hide unused personal/private channel' : 'Show unused personal/private channels'}
      </DevOption>
      <DevOption icon={isAudioDebugOn ? Icons.Hide : Icons.Show} onClick={toggleAudioDebug}>
        {isAudioDebugOn ? 'Disable local audio debug' : 'Enable local audio debug'}
      </DevOption>
    </>
  );
}

type DevOptionProps = {
  /**
   * A component and not an element, so that the button can set the size for all entries alike.
   */
  icon: IconComponent;
  onClick: () => void;
  children: ReactNode;
};

/**
 * Calls `onClick` without arguments. Functions such as `clearLocalStorage` or
 * `PlatformBridge.exportLog` are handed over as they are and would otherwise receive the click
 * event. The icon is renamed because JSX needs a capital letter for a component.
 */
function DevOption({ icon: Icon, onClick, children }: DevOptionProps) {
  return (
    <Button
      buttonType={ButtonType.QUIET}
      buttonSize={ButtonSize.SMALL}
      className={styles.option}
      onClick={() => onClick()}
    >
      <Icon size={16} />
      {children}
    </Button>
  );
}

/**
 * A hook, as it reads the snackbar context, so it must be called while rendering; the function it
 * returns can run later from a click. That function raises five snackbars in a row, one for each
 * tone named here.
 */
function useTestSnackbars() {
  const { showSnackbar } = useSnackbar();
  return () => {
    // Repeated three times and joined with spaces, this gives 3 × 19 + 2 = 59 characters, so one
    // snackbar has a longer text than the others.
    const brandText = Array(3).fill('Brand Test Snackbar').join(' ');
    showSnackbar(brandText, NotificationTone.BRAND);
    showSnackbar('Test Snackbar', NotificationTone.CRITICAL);
    showSnackbar('Success Test Snackbar', NotificationTone.SUCCESS);
    showSnackbar('Info Test Snackbar', NotificationTone.INFO);
    showSnackbar('Warning Test Snackbar', NotificationTone.WARNING);
  };
}
