/*
 * Lists the app's shortcuts in groups and lets the user change those that aren't locked. The row
 * definitions come from shortcutRows, apart from the navigation rows, which are built here from
 * the account's channels. Each ShortcutRow reads its current keys from the store and dispatches a
 * change back to it, so the page itself holds no state. Two groups have a switch that disables
 * their rows, and the one for shortcuts outside the app appears only where the platform supports
 * them.
 */
import clsx from 'clsx';
import type { ReactNode } from 'react';
import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import { getWebAddress } from '@/renderer/core/paths';
import { PlatformBridge } from '@/renderer/core/platform';
import { getDefaultShortcuts } from '@/renderer/core/shortcuts';
import {
  setCustomShortcut,
  updateShortcuts,
  updateSimpleCallShortcuts,
  useAccountFeatureFlags,
  useAccountState,
  useAppDispatch,
  useSettingsState,
  useShortcutCombination,
} from '@/renderer/store';
import { ExternalTextLink, SettingsCard, SettingsPageFrame, ShortcutHint, Switch } from '@/renderer/ui';
import { ShortcutRecorder } from './ShortcutRecorder';
import styles from './ShortcutSettingsPage.module.css';
import {
  activeCallShortcutRows,
  contactShortcutRows,
  findConflict,
  generalShortcutRows,
  incomingOutsideShortcutRows,
  incomingSimpleShortcutRows,
  navigationShortcutRows,
  type ShortcutRowDefinition,
  viewShortcutRows,
} from './shortcutRows';

export function ShortcutSettingsPage() {
  const dispatch = useAppDispatch();
  const { shortcutsEnabled, simpleCallShortcutsEnabled } = useSettingsState();
  // Built once here and handed to each row, because a row needs them to check for conflicts even
  // when it belongs to another group.
  const navigationRows = navigationShortcutRows(
    useAccountState().channels,
    !!useAccountFeatureFlags().hasZelPbx,
  );
  // Groups without a switch leave out `isOn`, and their rows are enabled. A switch that is off
  // disables the recorders but leaves the stored combinations alone, so they are back when it is
  // turned on.
  const rowsOf = (rows: ShortcutRowDefinition[], isOn = true) =>
    rows.map((row) => (
      <ShortcutRow key={row.id} row={row} disabled={!isOn} navigationRows={navigationRows} />
    ));

  return (
    <SettingsPageFrame
      title={t(k.settings_button_navigateToShortcutSettings_label)}
      actions={
        <ExternalTextLink to={getWebAddress('shortcutsHelp')}>
          {t(k.settingsPreferences_section_shortcuts_link_label_productPlaceholder)}
        </ExternalTextLink>
      }
    >
      <ShortcutGroup title={t(k.settingsShortcuts_general)} rows={rowsOf(generalShortcutRows)} />
      <ShortcutGroup title={t(k.settingsShortcuts_contacts)} rows={rowsOf(contactShortcutRows)} />
      <ShortcutGroup title={t(k.settingsShortcuts_active_call)} rows={rowsOf(activeCallShortcutRows)} />
      <ShortcutGroup
        title={t(k.settingsShortcuts_incoming_calls)}
        rows={rowsOf(incomingSimpleShortcutRows, simpleCallShortcutsEnabled)}
      >
        <Switch
          label={t(k.settingsShortcuts_simple_call_shortcuts_label)}
          subline={t(k.settingsShortcuts_simple_call_shortcuts_subline)}
          checked={simpleCallShortcutsEnabled}
          onChange={(isOn) => dispatch(updateSimpleCallShortcuts(isOn))}
        />
      </ShortcutGroup>
      {PlatformBridge.settings.globalShortcuts.supported() && (
        <ShortcutGroup rows={rowsOf(incomingOutsideShortcutRows, shortcutsEnabled)}>
          <Switch
            label={t(k.settingsShortcuts_outside_app_label)}
            subline={t(k.settingsShortcuts_outside_app_subline)}
            checked={shortcutsEnabled}
            onChange={(isOn) => dispatch(updateShortcuts(isOn))}
          />
        </ShortcutGroup>
      )}
      {navigationRows.length > 0 && (
        <ShortcutGroup title={t(k.settingsShortcuts_navigation)} rows={rowsOf(navigationRows)} />
      )}
      <ShortcutGroup title={t(k.settingsShortcuts_view)} rows={rowsOf(viewShortcutRows)} />
    </SettingsPageFrame>
  );
}

/**
 * The group for outside the app has no title, as it continues the incoming calls above it.
 */
type ShortcutGroupProps = {
  title?: string;
  rows: ReactNode;
  /** The switch for all rows of the group. */
  children?: ReactNode;
};

/**
 * The switch stands outside the list, so that the list holds nothing but its rows.
 */
const ShortcutGroup = ({ title, rows, children }: ShortcutGroupProps) => (
  <SettingsCard title={title} noPadding>
    {children && <div className={styles.switch}>{children}</div>}
    <ul>{rows}</ul>
  </SettingsCard>
);

/**
 * `disabled` dims the label and blocks the recorder; a locked row shows its keys the same way in
 * either case.
 */
type ShortcutRowProps = {
  row: ShortcutRowDefinition;
  disabled: boolean;
  navigationRows: ShortcutRowDefinition[];
};

/**
 * A row with `fixed` keys shows a lock and a plain hint. The others get a recorder, whose result
 * is stored under the row's id.
 */
function ShortcutRow({
  row: { id, label, fixed, singleKeyOnly },
  disabled,
  navigationRows,
}: ShortcutRowProps) {
  const dispatch = useAppDispatch();
  // All custom shortcuts are needed, not just this row's: findConflict compares the new keys with
  // those of the other rows, and a default counts only where no custom entry replaces it.
  const { customShortcuts } = useSettingsState();
  // May be missing; the recorder is then given an empty combination and offers to add a shortcut.
  const current = useShortcutCombination(id);
  // Ties the label to the recorder, which uses it to describe the field and to name the delete
  // button. For 'call.hold' it is "shortcut-call.hold". It has to be unique on the page, so an id
  // may appear in one row only.
  const labelId = `shortcut-${id}`;
  return (
    <li className={styles.row}>
      <span id={labelId} className={clsx(styles.label, disabled && styles.disabled)}>
        {label}
        {fixed && <Icons.Lock size={16} />}
      </span>
      {fixed ? (
        <ShortcutHint combination={fixed} variant="secondary" interactive={false} classname={styles.fixed} />
      ) : (
        <ShortcutRecorder
          combination={current ?? []}
          exampleCombination={getDefaultShortcuts()[id]}
          singleKeyOnly={singleKeyOnly}
          disabled={disabled}
          describedBy={labelId}
          onChange={(combination) => dispatch(setCustomShortcut({ id, combination }))}
          findConflict={(combination) => findConflict(id, combination, customShortcuts, navigationRows)}
        />
      )}
    </li>
  );
}
