/*
 * Draws one call from the state that the desktop shell sends, and returns the user's clicks to the
 * shell as commands. The page doesn't change the call's state itself: after a click the view stays
 * as it is until the shell reports a new state. Without a call it renders nothing.
 */
import { type PointerEvent, useEffect, useRef, useState } from 'react';
import type { PopoutCallWindowState, PopoutCommand } from '@/bridge';
import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import { CallButton } from '@/renderer/calling/overlay/CallButton';
import { PlainCallTimer } from '@/renderer/calling/participants/CallTimer';
import { PlatformBridge } from '@/renderer/core/platform';
import { Avatar, ButtonType, IconButton, ignoreRepeatClick, useArrivalGuard } from '@/renderer/ui';
import styles from './PopoutCallPage.module.css';

type Call = NonNullable<PopoutCallWindowState>;

/** The small window that keeps a call in view above all other programs. */
export function PopoutCallPage() {
  const call = usePopoutCall();
  // Hooks must run on each render, so this stands before the early return and needs a fallback for
  // a missing call.
  const guard = useArrivalGuard(call?.callState ?? '');
  if (!call) return null;
  // The state picks the buttons: an incoming call can be declined or accepted, an active one hung
  // up, and an ended one offers neither. Declining and hanging up send the same command.
  const { callState, title, theme, avatarUrl, avatarType } = call;
  const openLabel = t(k.update_button_openApp_label, PlatformBridge.productName());
  // Hang-up takes the place of Accept, so the second click of a double click would end the call.
  const send = (command: PopoutCommand) =>
    ignoreRepeatClick(guard(() => globalThis.desktopBridge?.sendPopoutCommand?.(command)));

  return (
    <main className={styles.window} data-theme={theme}>
      <DragHandle />
      <Avatar type={avatarType} src={avatarUrl} name={title} />
      <div className={styles.party}>
        <h1 className={styles.title}>{title}</h1>
        <div className={styles.status}>
          <CallStatus call={call} />
        </div>
      </div>
      <IconButton
        buttonType={ButtonType.QUIET}
        ariaLabel={openLabel}
        title={openLabel}
        tooltip={false}
        icon={<Icons.ExternalLink />}
        onClick={PlatformBridge.window.showWindow}
      />
      {callState !== 'callEnded' && (
        <CallButton
          variant="decline"
          size="icon"
          label={callState === 'callActive' ? t(k.global_button_hangupCall_alt) : undefined}
          onClick={send('hangUp')}
        />
      )}
      {callState === 'callIncoming' && <CallButton variant="accept" size="icon" onClick={send('accept')} />}
    </main>
  );
}

function usePopoutCall(): PopoutCallWindowState {
  const [call, setCall] = useState<PopoutCallWindowState>(null);
  useEffect(() => {
    const shell = globalThis.desktopBridge;
    // Subscribing before asking for the current state means that a change in between isn't missed.
    // Without the desktop bridge both calls are skipped and the call stays null.
    const stop = shell?.onPopoutCallWindowState?.(setCall);
    void shell?.getPopoutCallWindowState?.().then(setCall);
    return stop;
  }, []);
  return call;
}

function CallStatus({ call: { callState, subTitle, establishedAt, terminatedAt } }: { call: Call }) {
  if (callState !== 'callActive') return subTitle;
  // An active call that has no start time yet is still dialling. Once it has one, the timer runs,
  // up to the end time if there is one.
  if (!establishedAt) return t(k.call_description_dialing);
  return (
    <PlainCallTimer start={new Date(establishedAt)} end={terminatedAt ? new Date(terminatedAt) : null} />
  );
}

/** The window has no frame to move it by. */
function DragHandle() {
  const grip = useRef({ x: 0, y: 0 });
  function take({ currentTarget, pointerId, screenX, screenY }: PointerEvent) {
    // Capture keeps the moves coming when the pointer gets ahead of the window. The browser ends
    // it on release, so having it is the sign of a drag and no handler for the release is needed.
    currentTarget.setPointerCapture(pointerId);
    // Remembers where the window was gripped: a press at 530 with the window at 500 gives 30, and
    // a move to 630 puts the window at 600. Screen coordinates are needed because those within the
    // page shift as the window moves.
    grip.current = { x: screenX - window.screenX, y: screenY - window.screenY };
  }
  function move({ currentTarget, pointerId, screenX, screenY }: PointerEvent) {
    if (currentTarget.hasPointerCapture(pointerId)) {
      window.moveTo(screenX - grip.current.x, screenY - grip.current.y);
    }
  }
  return (
    <div className={styles.handle} onPointerDown={take} onPointerMove={move}>
      <Icons.DragIndicator />
    </div>
  );
}
