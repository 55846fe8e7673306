/*
 * Draws the two cards for the parties of a call and decides what each shows and whether a click on
 * it swaps the lines. ParticipantCards hands the participants to layoutParticipantCards, which
 * returns two slots with a size each. That size picks the card's style, the size of the picture
 * and the content: a narrow card of a held party gets HoldWaitingLabel, other cards get
 * ParticipantCardInfo. CardHeader puts the content into a plain block or, when it receives a swap
 * handler, into a button.
 */
import clsx from 'clsx';
import type { ReactNode } from 'react';
import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import { getContactDisplayName } from '@/renderer/core/crm/contactNames';
import { formatParticipantNumber, hasAnonymousNumber } from '@/renderer/core/numbers/participantNumbers';
import { useCurrentUser } from '@/renderer/store';
import type { CallParticipantView, CallView } from '@/renderer/telephony/react';
import { Avatar, SpokenAs } from '@/renderer/ui';
import { trackCallButton } from '../actions/trackCallButton';
import { useCallCommands } from '../actions/useCallCommands';
import type { CallOverlayState } from '../overlay/callOverlayState';
import { layoutParticipantCards, type ParticipantCardSize } from './layoutParticipantCards';
import { ParticipantCardInfo } from './ParticipantCardInfo';
import styles from './ParticipantCards.module.css';
import { getParticipantName } from './participantName';
import { useContactShortcuts } from './useContactShortcuts';

type ParticipantCardsProps = {
  call: CallView;
  overlayState: CallOverlayState;
};

/** The other parties: the one whom the user hears is wide and coloured, the held one a click away. */
export function ParticipantCards({ call, overlayState }: ParticipantCardsProps) {
  const { allowedActions, engine } = call;
  // When a call is over nobody is on hold any more.
  const participants =
    overlayState === 'callEnded'
      ? call.participants.map((participant) => ({ ...participant, isActiveLine: true }))
      : call.participants;
  const { swap } = useCallCommands(call);
  const canSwap = allowedActions.includes('switchParticipant');
  // With two parties the held one comes off hold by a swap, so the permission to switch counts.
  // With a single party it is the permission to hold. A call with two parties that allows only
  // 'hold' therefore gives false here.
  const canChangeInactive = participants.length > 1 ? canSwap : allowedActions.includes('hold');
  const region = useCurrentUser().getPhoneNumberRegion();
  // While the call still rings no card is a button. Later only a party off the active line gets
  // the handler, so with both on hold both cards can be clicked. After the end the copies above
  // are all active, which leaves no button even if the swap is still allowed.
  const isSwapOffered = canSwap && participants.length > 1 && overlayState !== 'callIncoming';
  // Gets the call itself and not the copies made for an ended call, so the shortcuts go by the
  // real active line.
  useContactShortcuts(call);

  return (
    <div className={styles.cards}>
      {layoutParticipantCards(overlayState, participants).map(({ slot, participant, size }) => (
        <div
          key={slot}
          className={clsx(
            styles.card,
            styles[size],
            participant?.isActiveLine && overlayState !== 'callEnded' && styles.active,
          )}
          data-participant-card={participant?.role ?? 'unknown'}
          aria-hidden={size === 'hidden' || undefined}
        >
          {participant && (
            <CardHeader
              participant={participant}
              size={size}
              onSwap={
                isSwapOffered && !participant.isActiveLine
                  ? trackCallButton('switchParticipant', 'click', engine, swap)
                  : undefined
              }
            >
              {size === 'narrow' && !participant.isActiveLine ? (
                <HoldWaitingLabel
                  name={getParticipantName(participant, region)}
                  canSwitchParticipants={canSwap}
                  canChangeInactive={canChangeInactive}
                />
              ) : (
                <ParticipantCardInfo
                  call={call}
                  participant={participant}
                  canChangeInactive={canChangeInactive}
                  isCompact={size === 'half'}
                />
              )}
            </CardHeader>
          )}
        </div>
      ))}
    </div>
  );
}

type CardHeaderProps = {
  participant: CallParticipantView;
  size: ParticipantCardSize;
  /**
   * Left out when a click has nothing to do; the header is then no button and takes no keyboard
   * focus.
   */
  onSwap?: () => void;
  children: ReactNode;
};

function CardHeader({ participant, size, onSwap, children }: CardHeaderProps) {
  const name = getParticipantName(participant, useCurrentUser().getPhoneNumberRegion());
  // Built before the branch, so that the button and the plain block show the same picture and
  // children.
  const content = (
    <>
      <ParticipantAvatar participant={participant} isSmall={size === 'narrow' || size === 'half'} />
      {children}
    </>
  );
  if (!onSwap) return <div className={styles.header}>{content}</div>;
  // The spoken text puts the action first, then the name and the hold state, as the card itself
  // shows no name when it is narrow.
  return (
    <button type="button" className={styles.header} onClick={onSwap}>
      <SpokenAs text={`${t(k.call_button_switchCall_label)}: ${name}, ${t(k.global_button_holdCall_label)}`}>
        {content}
      </SpokenAs>
    </button>
  );
}

function ParticipantAvatar({ participant, isSmall }: { participant: CallParticipantView; isSmall: boolean }) {
  const region = useCurrentUser().getPhoneNumberRegion();
  const { contact } = participant;
  // Matters only without a contact: a known contact wins over an anonymous number.
  const unknownType = hasAnonymousNumber(participant) ? 'anonymous' : 'unknown';
  return (
    <Avatar
      type={contact ? 'contact' : unknownType}
      src={contact?.avatarUrl}
      name={contact ? getContactDisplayName(contact).title : formatParticipantNumber(participant, region)}
      size={isSmall ? 'xsmall' : 'medium'}
      emphasized
    />
  );
}

/**
 * A narrow card needs a second party, and with two parties both flags carry the value of canSwap.
 * So the label shows either the hold text with the swap hint or the waiting text alone.
 */
type HoldWaitingLabelProps = {
  name: string;
  canSwitchParticipants: boolean;
  canChangeInactive: boolean;
};

/** The narrow card has room for a picture and one word: the name is only spoken. */
const HoldWaitingLabel = ({ name, canSwitchParticipants, canChangeInactive }: HoldWaitingLabelProps) => (
  <span className={styles.waiting}>
    <span className="sr-only">{`${name}, `}</span>
    <span className={styles.waitingText}>
      {t(canChangeInactive ? k.global_button_holdCall_label : k.global_button_waitCall_label)}
    </span>
    {canSwitchParticipants && (
      <span className={styles.swap} aria-hidden="true">
        <Icons.DesktopMakelnLine />
        {t(k.call_button_switchCall_label)}
      </span>
    )}
  </span>
);
