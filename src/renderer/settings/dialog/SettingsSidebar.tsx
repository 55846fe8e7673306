/*
 * Draws the navigation of the settings dialog as two groups of entries, one for the app and one
 * for the user. The entries come from plain lists that are built on each render, with flags and
 * plan marking those to leave out. A click only dispatches the dialog's new sub path; which entry
 * is active is then read back from the location, so no selection is kept here.
 */
import clsx from 'clsx';
import type { ReactNode } from 'react';
import { useLocation } from 'react-router';
import { k, t } from '@/i18n';
import { type IconComponent, Icons, SolidIcons } from '@/renderer/assets/icons';
import {
  planHasGrant,
  showDialog,
  useAccountFeatureFlags,
  useAppDispatch,
  useCurrentUser,
} from '@/renderer/store';
import { buildDialogPath, SettingsSidebarItem, useIsXlargeScreen } from '@/renderer/ui';
import styles from './SettingsSidebar.module.css';

/**
 * The subPath serves as React key, as target of the click and as the prefix that marks the entry
 * active. It has to match a route in SettingsRoutes, else the click ends in the redirect there.
 * Without isHidden the page is shown.
 */
type Page = { subPath: string; label: string; icon: keyof typeof Icons; isHidden?: boolean };

export function SettingsSidebar({ onEnter }: { onEnter: () => void }) {
  const { hasZelPbx, hasAiDisabled } = useAccountFeatureFlags();
  // The plan must grant it in any case. Beyond that, hasAiDisabled hides the entry only without
  // hasZelPbx: with the grant, hasAiDisabled true and hasZelPbx false give false, but both true
  // give true.
  const hasAi = planHasGrant(useCurrentUser().getPlan(), 'CALL_BOOSTS') && (hasZelPbx || !hasAiDisabled);
  const isCollapsed = !useIsXlargeScreen();

  // The order here is the order on screen. Hidden pages stay in the list and are dropped when the
  // items are drawn.
  const appPages: Page[] = [
    {
      subPath: 'integrations',
      label: t(k.settings_button_navigateToIntegrationSettings_label),
      icon: 'Integrations',
    },
    {
      subPath: 'phone',
      label: t(k.settings_button_navigateToPhoneSettings_label),
      icon: 'Call',
      isHidden: !!hasZelPbx,
    },
    {
      subPath: 'ai-features',
      label: t(k.settings_button_navigateToAiFeatures_label_v2),
      icon: 'AiSparks',
      isHidden: !hasAi,
    },
    { subPath: 'audio', label: t(k.settings_button_navigateToAudioSettings_label), icon: 'OutputDevice' },
    { subPath: 'shortcuts', label: t(k.settings_button_navigateToShortcutSettings_label), icon: 'Shortcuts' },
    { subPath: 'labs', label: 'Labs', icon: 'Labs' },
    { subPath: 'advanced', label: t(k.settings_button_advanced_label), icon: 'AdvancedSettings' },
  ];
  const userPages: Page[] = [
    { subPath: 'profile', label: t(k.settings_button_navigateToProfile_label), icon: 'UserSettings' },
    { subPath: 'preferences', label: t(k.settings_button_navigateToPreferences), icon: 'Customization' },
  ];
  // A hidden page yields false, which React draws as nothing.
  const itemsOf = (pages: Page[]) =>
    pages.map(
      (page) => !page.isHidden && <PageItem key={page.subPath} {...page} isCollapsed={isCollapsed} />,
    );

  // The key press bubbles up from the entries and arrives before the click that Enter sets off. So
  // the dialog has already noted that the next page shall take the focus when the location
  // changes. A click by mouse doesn't report anything here.
  return (
    <nav
      aria-label={t(k.dialog_settings_ariaLabel)}
      className={clsx(styles.sidebar, isCollapsed && styles.collapsed)}
      onKeyDown={({ key }) => key === 'Enter' && onEnter()}
    >
      <ul>
        <SettingsSidebarGroup label={t(k.global_button_settings_appSettings)} isCollapsed={isCollapsed}>
          {itemsOf(appPages)}
        </SettingsSidebarGroup>
        <SettingsSidebarGroup label={t(k.global_button_settings_userSettings)} isCollapsed={isCollapsed}>
          {itemsOf(userPages)}
        </SettingsSidebarGroup>
      </ul>
    </nav>
  );
}

type SettingsSidebarGroupProps = { label: string; isCollapsed: boolean; children: ReactNode };

/**
 * When collapsed, the heading is hidden from view only and stays in the document, so that screen
 * readers can still name the group.
 */
const SettingsSidebarGroup = ({ label, isCollapsed, children }: SettingsSidebarGroupProps) => (
  <li className={styles.group}>
    <h3 className={isCollapsed ? 'sr-only' : styles.heading}>{label}</h3>
    <ul>{children}</ul>
  </li>
);

/**
 * The wider type allows a lookup with any icon name and makes the result possibly undefined, which
 * forces a fallback where it is read.
 */
const solidIcons: Partial<Record<string, IconComponent>> = SolidIcons;

/**
 * Takes its active state from the location, so it is also right when something other than a click
 * has changed the page.
 */
function PageItem({ subPath, label, icon, isCollapsed }: Page & { isCollapsed: boolean }) {
  const dispatch = useAppDispatch();
  const { pathname } = useLocation();
  // The slash on both sides makes whole segments count. With subPath "phone", a path ending in
  // "/phone" or "/phone/7" is active, but one ending in "/phonebook" is not. Pages below an entry
  // thus keep it marked.
  const isActive = `${pathname}/`.startsWith(`${buildDialogPath(pathname, 'settings')}/${subPath}/`);
  // An active entry without a solid icon keeps its regular one.
  const Icon = (isActive && solidIcons[icon]) || Icons[icon];
  return (
    <SettingsSidebarItem
      icon={<Icon size={isCollapsed ? 24 : 16} />}
      label={label}
      active={isActive}
      isCollapsed={isCollapsed}
      className={styles.item}
      onClick={() => dispatch(showDialog({ type: 'settings', subPath }))}
    />
  );
}
