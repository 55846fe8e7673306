/*
 * Puts a party's name menu above or beside the time the user has talked to them. The card holds
 * one flag for open menus, and works out the subheadline once, for both the menu and the layout.
 * `TalkTime` then decides between a note about dialling, a timer and nothing at all.
 */
import clsx from 'clsx';
import { useState } from 'react';
import { k, t } from '@/i18n';
import { canUseCallBoosts, isCallBoostsQuotaExhausted } from '@/renderer/contacts/callBoosts';
import { getContactDisplayName } from '@/renderer/core/crm/contactNames';
import { hasAnonymousNumber } from '@/renderer/core/numbers/participantNumbers';
import { useCurrentUser } from '@/renderer/store';
import type { CallParticipantView, CallView } from '@/renderer/telephony/react';
import { isCallEndedState, isTransferConnectState } from '@/renderer/telephony/vocabulary';
import { useStartTime } from '../useStartTime';
import { CallerMenu } from './CallerMenu';
import { CallTimer } from './CallTimer';
import styles from './ParticipantCardInfo.module.css';

type ParticipantCardInfoProps = {
  call: CallView;
  participant: CallParticipantView;
  /**
   * Tells whether a party on an inactive line is described as on hold or as waiting.
   */
  canChangeInactive: boolean;
  /** Half a card is too narrow for subtitle and time side by side. */
  isCompact: boolean;
};

/** A party's name, with what else there is to know about them and since when the user has talked to them. */
export function ParticipantCardInfo({
  call,
  participant,
  canChangeInactive,
  isCompact,
}: ParticipantCardInfoProps) {
  // Shared by the name's menu and the timer's: whichever is open keeps the timer's tooltip closed.
  const [isMenuOpen, setIsMenuOpen] = useState(false);
  const subheadline = getSubheadline(participant, canChangeInactive);
  return (
    <div className={clsx(styles.info, isCompact && styles.compact)}>
      <CallerMenu
        call={call}
        participant={participant}
        subheadline={subheadline}
        setIsPopoverOpen={setIsMenuOpen}
      />
      <div className={clsx(styles.time, (!subheadline || isCompact) && styles.alone)}>
        <TalkTime
          call={call}
          participant={participant}
          popoverOpen={isMenuOpen}
          setPopoverOpen={setIsMenuOpen}
        />
      </div>
    </div>
  );
}

function getSubheadline(participant: CallParticipantView, canChangeInactive: boolean): string {
  // Comes first, so that a contact who isn't on the active line shows that and not their subtitle.
  if (!participant.isActiveLine) {
    return t(canChangeInactive ? k.global_button_holdCall_label : k.global_button_waitCall_label);
  }
  if (participant.contact) return getContactDisplayName(participant.contact).subTitle;
  // An empty string lets the menu drop the line and gives the time the `alone` style.
  return hasAnonymousNumber(participant) ? t(k.global_description_anonymousSubHeadline) : '';
}

type TalkTimeProps = {
  call: CallView;
  participant: CallParticipantView;
  popoverOpen: boolean;
  setPopoverOpen: (isOpen: boolean) => void;
};

function TalkTime({ call, participant, popoverOpen, setPopoverOpen }: TalkTimeProps) {
  const user = useCurrentUser();
  const { state, direction, engine, actions, aiProcessingPaused } = call;
  const { role, establishedAt, leftAt, isActiveLine, wasInitialyTargetRole } = participant;
  // While a transfer connects, the talk is over for this user although the call may go on between
  // the others.
  const isOver = isCallEndedState(state) || isTransferConnectState(state);
  // Has to stay above the early returns, as hooks must run in the same order on every render.
  const overSince = useStartTime(isOver);

  if (establishedAt === null) {
    // An incoming call can have a dialled party too, namely the target of a transfer. The caller
    // of a ringing incoming call is none, so no time or note appears for them.
    const isDialled = direction === 'OUTGOING' || role === 'TARGET' || wasInitialyTargetRole;
    return isDialled && !isOver ? (
      <span className={styles.dialling}>{t(k.call_description_dialing)}</span>
    ) : null;
  }
  if (!isActiveLine || state === 'ContinuedElsewhere') return null;
  // An exhausted quota also asks for the AI badge, as the badge is what tells the user about it.
  const isQuotaExhausted = isCallBoostsQuotaExhausted(user);
  // The timer runs as long as `overSince` is null, even if `leftAt` is set. After that it stops at
  // `leftAt`, or at `overSince` when there is no time of leaving.
  return (
    <CallTimer
      start={new Date(establishedAt)}
      end={overSince === null ? null : new Date(leftAt ?? overSince)}
      hasAi={canUseCallBoosts(user) || isQuotaExhausted}
      isZelCall={engine === 'zel'}
      popoverOpen={popoverOpen}
      setPopoverOpen={setPopoverOpen}
      isProcessingPaused={aiProcessingPaused}
      toggleAiProcessing={actions.toggleAiProcessing}
      boostsExhausted={isQuotaExhausted}
    />
  );
}
