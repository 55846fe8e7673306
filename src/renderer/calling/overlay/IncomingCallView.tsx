/*
 * Offers the two answers to a ringing call, as buttons and, if the setting is on, as single keys.
 * Buttons and keys share the same guarded handlers, so what the guard holds back is held back for
 * both. The hints depend on the same setting as the keys and disappear with them.
 */
import { useAppSelector, useShortcutCombination } from '@/renderer/store';
import { type CallView, useAnswerCall } from '@/renderer/telephony/react';
import { HotkeyScope, ShortcutHint, useArrivalGuard, useShortcut } from '@/renderer/ui';
import { CallButton } from './CallButton';
import { CallChannelInfo } from './CallChannelInfo';
import styles from './IncomingCallView.module.css';

export function IncomingCallView({ call }: { call: CallView }) {
  const hasSimpleShortcuts = useAppSelector(({ settings }) => settings.simpleCallShortcutsEnabled);

  const answer = useAnswerCall(call);
  const guard = useArrivalGuard(call.id);
  const accept = guard(() => answer('accept'));
  const decline = guard(() => answer('decline'));

  // Single keys: they must never fire in a form field.
  const options = { scopes: HotkeyScope.CALL_INCOMING, enabled: hasSimpleShortcuts };
  // Both hooks run on every render, as React requires, so the setting switches the keys through
  // the enabled option and not through a condition around the calls.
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
  // Covers a combination that is missing as well as an empty one.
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
