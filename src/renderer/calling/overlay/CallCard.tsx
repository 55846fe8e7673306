/*
 * Lays out the card for one call: an announcement for screen readers, the source of a ringing
 * call, the participants and the controls. What it shows depends on the call, the overlay state
 * and the account's channels. It holds no state of its own apart from the ref that
 * useCallCardFocus returns, which also serves to scroll the card. The announcement is plain text
 * in a live region, so a rerender with other words is what makes it heard.
 */
import { useEffect } from 'react';
import { k, t } from '@/i18n';
import { useAccountState, useCurrentUser } from '@/renderer/store';
import type { CallView } from '@/renderer/telephony/react';
import { ThemeContext } from '@/renderer/ui';
import { ParticipantCards } from '../participants/ParticipantCards';
import { getParticipantName } from '../participants/participantName';
import { CallActionArea } from './CallActionArea';
import styles from './CallCard.module.css';
import type { CallOverlayState } from './callOverlayState';
import { describeCall } from './describeCall';
import { IncomingCallSourceBanner } from './IncomingCallSourceBanner';
import { useCallCardFocus } from './useCallCardFocus';
import { useLossGuard } from './useLossGuard';

/** Menus and tooltips of the card are as dark as the card itself. */
const DARK = { theme: 'dark' } as const;

export function CallCard({ call, overlayState }: { call: CallView; overlayState: CallOverlayState }) {
  const { channels } = useAccountState();
  const region = useCurrentUser().getPhoneNumberRegion();
  const channel = channels.find(({ id }) => id === call.inboxEventIdentifier.channelId);
  const name = getParticipantName(call.initialParticipant, region);
  // An unknown channel leaves the name of the initial participant as the label. The announcement
  // puts the label in front only when a call rings on a known channel, as the name would otherwise
  // be said twice.
  const label = channel ? t(k.global_notification_incomingCallOnChannel_Title, channel.getName()) : name;
  const card = useCallCardFocus(overlayState, call.transfer?.transferId);
  useLossGuard(call);
  // biome-ignore lint/correctness/useExhaustiveDependencies: whoever comes or goes shows at the top
  useEffect(() => {
    // Only a change in the number of participants gets here, so an update such as a hold leaves
    // the scroll position alone.
    if (card.current) card.current.scrollTop = 0;
  }, [call.participants.length]);

  return (
    <ThemeContext value={DARK}>
      <section
        ref={card}
        className={styles.card}
        data-theme="dark"
        data-borrows-focus
        aria-label={label}
        tabIndex={-1}
      >
        {/* The call's end mustn't cut off what the review says at the same time. */}
        <p className="sr-only" role="alert" aria-live={overlayState === 'callEnded' ? 'polite' : 'assertive'}>
          {`${overlayState === 'callIncoming' && channel ? `${label}: ` : ''}${describeCall(call, overlayState, region)}`}
        </p>
        {overlayState === 'callIncoming' && call.incomingCallSource && (
          <IncomingCallSourceBanner incomingCallSource={call.incomingCallSource} />
        )}
        <ParticipantCards call={call} overlayState={overlayState} />
        <CallActionArea call={call} overlayState={overlayState} isActive />
      </section>
    </ThemeContext>
  );
}
