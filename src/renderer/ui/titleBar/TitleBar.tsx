/*
 * Picks one of three layouts for the top of a window: the setup screens, the main and login
 * windows, or a plain strip for the others. All of them share one frame, which adds the menu
 * button where the operating system calls for it. The main layout also listens for the sidebar and
 * omnibar shortcuts, so these work only while it is mounted. The sidebar's state belongs to the
 * parent; the bar reads it and asks for changes.
 */
import clsx from 'clsx';
import type { ReactNode } from 'react';
import { k, t } from '@/i18n';
import { SolidIcons } from '@/renderer/assets/icons';
import { PlatformBridge } from '@/renderer/core/platform';
import { isDevBuild } from '@/renderer/data';
import { useShortcutCombination } from '@/renderer/store';
import { ChangelogButton } from '../changelog/ChangelogButton';
import { ButtonSize, ButtonType } from '../controls/button/buttonTypes';
import { IconButton } from '../controls/button/IconButton';
import { Divider } from '../controls/display/Divider';
import { DevOptionsMenu } from '../developer/DevOptionsMenu';
import { ShortcutHint } from '../shortcuts/ShortcutHint';
import { useShortcut } from '../shortcuts/useShortcut';
import { OmnibarTrigger, OmnibarTriggerVariant } from './OmnibarTrigger';
import styles from './TitleBar.module.css';
import { type SidebarOptions, useSidebarToggle, useSidebarToggleFocus } from './useSidebarToggle';
import { WindowMenuButton } from './WindowMenuButton';
import { Wordmark } from './Wordmark';

/**
 * The window type accepts other strings as well, while the intersection keeps the three known ones
 * as suggestions in an editor.
 */
export type TitleBarProps = {
  /** `main` needs the store and the signed-in user. */
  windowType: 'main' | 'login' | 'about' | (string & {});
  /** Draws the bar of the setup screens. */
  setup?: boolean;
  /**
   * Without it there is no toggle button, and the sidebar's shortcut and menu command do nothing.
   */
  sidebarOptions?: SidebarOptions;
  /**
   * Serves both the click on the trigger and the omnibar shortcut, which is off when this is
   * missing.
   */
  onSearchClick?: () => void;
  /** What a number chosen now would be used for. */
  dialType?: 'dial' | 'transfer';
};

/** The strip at the top of each window, which also moves the window. */
export function TitleBar({ windowType, setup = false, ...mainProps }: TitleBarProps) {
  // Comes before the window type, so a main window in setup shows neither the sidebar toggle nor
  // the omnibar.
  if (setup) return <SetupBar />;
  if (windowType === 'main' || windowType === 'login') {
    return <MainBar {...mainProps} isLogin={windowType === 'login'} />;
  }
  return (
    <Bar>
      <div className={styles.start}>{windowType !== 'about' && <Wordmark height={12} />}</div>
    </Bar>
  );
}

type BarProps = {
  as?: 'header' | 'div';
  className?: string;
  children: ReactNode;
};

/** The frame of every layout, with the menu button that Windows and Linux need at its end. */
function Bar({ as: Element = 'div', className, children }: BarProps) {
  // The operating system is asked for only in the desktop app. In a browser it stays undefined, so
  // the bar gets no menu button and leaves no room for window controls.
  const os = PlatformBridge.platform() === 'desktop' ? PlatformBridge.os() : undefined;
  const hasWindowControls = os === 'win32' || os === 'linux';
  return (
    <Element
      id="titlebar"
      className={clsx(styles.bar, hasWindowControls && styles.besideControls, className)}
    >
      {children}
      {hasWindowControls && <WindowMenuButton />}
    </Element>
  );
}

function SetupBar() {
  // macOS has its window buttons here, the others a gap that balances the bar.
  const hasBalance = PlatformBridge.platform() === 'desktop' && PlatformBridge.os() !== 'darwin';
  return (
    <>
      <Bar className={styles.setup}>
        {hasBalance && <div className={styles.balance} />}
        <div className={styles.centre}>
          <Wordmark height={16} />
        </div>
      </Bar>
      <Divider />
    </>
  );
}

type MainBarProps = Omit<TitleBarProps, 'windowType' | 'setup'> & {
  isLogin: boolean;
};

function MainBar({ isLogin, sidebarOptions, onSearchClick, dialType }: MainBarProps) {
  // Called without sidebar options too, as hooks must run on each render; the function it returns
  // then does nothing.
  const toggleSidebar = useSidebarToggle(sidebarOptions);
  useShortcut(
    'general.omnibar',
    (event) => {
      // Of all text fields it fires only in the omnibar's own, which keeps the focus while it closes.
      if (event.target instanceof HTMLInputElement && !event.target.closest('[data-omnibar]')) return;
      // The shortcut's own preventDefault option is off, so the browser's action is cancelled only
      // for a key that gets this far. In another text input the handler has already returned, and
      // the key keeps its usual effect.
      event.preventDefault();
      onSearchClick?.();
    },
    { enabled: !!onSearchClick, enableOnFormTags: ['input'], preventDefault: false },
  );
  // May be missing or empty, and the trigger then shows no hint.
  const omnibarKeys = useShortcutCombination('general.omnibar');
  const isTransfer = dialType === 'transfer';
  return (
    <Bar as="header">
      {sidebarOptions && (
        <SidebarToggle isCollapsed={sidebarOptions.isCollapsed} toggleSidebar={toggleSidebar} />
      )}
      {!isLogin && (
        <>
          <OmnibarTrigger
            variant={isTransfer ? OmnibarTriggerVariant.TRANSFER : OmnibarTriggerVariant.TITLEBAR}
            label={t(isTransfer ? k.global_omnibar_startTransfer_label : k.threadView_action_emptyState)}
            onClick={onSearchClick}
            shortcut={omnibarKeys?.length ? { code: 'general.omnibar', hint: omnibarKeys } : undefined}
          />
          <div className={styles.dragSpacer} />
        </>
      )}
      <div className={styles.end}>
        {isDevBuild && <span className={styles.devBadge}>DEV</span>}
        {!isLogin && <DevOptionsMenu />}
        {!isLogin && <ChangelogButton />}
      </div>
    </Bar>
  );
}

type SidebarToggleProps = {
  isCollapsed: boolean;
  toggleSidebar: () => void;
};

/**
 * Stays mounted in both states and gets the shown style while the sidebar is collapsed, when the
 * sidebar's own button is gone.
 */
function SidebarToggle({ isCollapsed, toggleSidebar }: SidebarToggleProps) {
  // Collapsed means shown for this button. When that begins, it takes the focus if the button in
  // the sidebar had it; when it ends, a focused button leaves a request for the other to pick up.
  const ref = useSidebarToggleFocus(isCollapsed);
  const combination = useShortcutCombination('general.sidebar');
  const label = t(k.appMenu_contextButton_toggleSidebar);
  return (
    <div className={clsx(styles.toggle, isCollapsed && styles.shown)}>
      <IconButton
        ref={ref}
        icon={<SolidIcons.NavigationToggle size={16} />}
        ariaLabel={label}
        buttonType={ButtonType.QUIET}
        buttonSize={ButtonSize.SMALL}
        tooltip={
          combination?.length ? (
            <ShortcutHint name={label} combination={combination} variant="secondary" />
          ) : (
            label
          )
        }
        onClick={toggleSidebar}
      />
    </div>
  );
}
