import { useAppSelector, useShortcutCombination } from '@/renderer/store';
import { type CallView, showCallErrorSnackbar } from '@/renderer/telephony/react';
import { CallError, RejectionReason } from '@/renderer/telephony/vocabulary';
import { HotkeyScope, ShortcutHint, useShortcut, useSnackbar } from '@/renderer/ui';
import { CallButton } from './CallButton';
import { CallChannelInfo } from './CallChannelInfo';
import styles from './IncomingCallView.module.css';

export function IncomingCallView({ call }: { call: CallView }) {
  const snackbar = useSnackbar();
  const hasSimpleShortcuts = useAppSelector(({ settings }) => settings.simpleCallShortcutsEnabled);

  const accept = () => {
    if (call.state !== 'Ringing') return;
    call.accept().catch((error) => showCallErrorSnackbar(snackbar, CallError.wrapError(error)));
  };
  const decline = () => {
    if (call.state === 'Ringing') call.reject(RejectionReason.BUSY).catch(() => {});
  };

  // Single keys: they must never fire in a form field.
  const options = { scopes: HotkeyScope.CALL_INCOMING, enabled: hasSimpleShortcuts };
  useShortcut('incoming.simple.decline', decline, options);
  useShortcut('incoming.simple.accept', accept, options);

  return (
    <div className={styles.incoming}>
      <CallButton
        variant="decline"
        onClick={decline}
        shortcut={hasSimpleShortcuts && <KeyHint id="incoming.simple.decline" />}
      />
      <CallButton
        variant="accept"
        onClick={accept}
        shortcut={hasSimpleShortcuts && <KeyHint id="incoming.simple.accept" />}
      />
      <CallChannelInfo callState={call} className={styles.channel} />
    </div>
  );
}

function KeyHint({ id }: { id: 'incoming.simple.decline' | 'incoming.simple.accept' }) {
  const combination = useShortcutCombination(id);
  if (!combination?.length) return null;
  return (
    <ShortcutHint
      combination={combination}
      variant="onIntense"
      interactive={false}
      classname={styles.shortcut}
    />
  );
}
