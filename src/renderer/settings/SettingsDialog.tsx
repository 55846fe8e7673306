/*
 * Shows the small settings dialog with two switches for incoming calls. The values come from the
 * settings state and go back to the store as soon as a switch is flipped, so there is no save step
 * and closing discards nothing. The shell, header and close button share the dialog state and the
 * closeDialog handed in from outside.
 */
import { k, t } from '@/i18n';
import {
  updateRingtoneMuted,
  updateSimpleCallShortcuts,
  useAppDispatch,
  useDialogState,
  useSettingsState,
} from '@/renderer/store';
import {
  ButtonSize,
  CloseButton,
  DialogShell,
  type DialogViewProps,
  SettingsCard,
  Switch,
  useDialogTitleId,
} from '@/renderer/ui';
import styles from './SettingsDialog.module.css';

export function SettingsDialog({ closeDialog }: DialogViewProps) {
  const { isAnimatingOut } = useDialogState();
  return (
    <DialogShell type="settings" animatingOut={isAnimatingOut === 'settings'}>
      <div className={styles.dialog}>
        <Header closeDialog={closeDialog} />
        <IncomingCallSettings />
      </div>
    </DialogShell>
  );
}

/**
 * The heading takes its id from useDialogTitleId, called here beneath DialogShell rather than in
 * SettingsDialog.
 */
const Header = ({ closeDialog }: DialogViewProps) => (
  <header className={styles.header}>
    <h2 id={useDialogTitleId()}>{t(k.global_button_goToSettings_label)}</h2>
    <CloseButton buttonSize={ButtonSize.SMALL} onClick={closeDialog} />
  </header>
);

/**
 * Both switches are controlled: they move when the store has the new value. The second is on when
 * the ringtone is muted, so true means silence.
 */
function IncomingCallSettings() {
  const dispatch = useAppDispatch();
  const { isRingtoneMuted, simpleCallShortcutsEnabled } = useSettingsState();
  return (
    <SettingsCard title={t(k.settingsShortcuts_incoming_calls)}>
      <Switch
        checked={simpleCallShortcutsEnabled}
        onChange={(isOn) => dispatch(updateSimpleCallShortcuts(isOn))}
        label={t(k.settingsShortcuts_simple_call_shortcuts_label)}
        subline={t(k.settingsShortcuts_simple_call_shortcuts_subline)}
      />
      <Switch
        checked={isRingtoneMuted}
        onChange={(isMuted) => dispatch(updateRingtoneMuted(isMuted))}
        label={t(k.settings_switch_muteRingtone_label)}
        subline={t(k.settings_switch_muteRingtone_subline)}
      />
    </SettingsCard>
  );
}
