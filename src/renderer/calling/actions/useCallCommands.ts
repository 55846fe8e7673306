import { k, t } from '@/i18n';
import { callLogger } from '@/renderer/core/logging';
import { showDialog, useAppDispatch, useCurrentUser } from '@/renderer/store';
import type { CallView } from '@/renderer/telephony/react';
import { NotificationTone, useSnackbar } from '@/renderer/ui';
import { getParticipantName } from '../participants/participantName';
import { useCallQuestion } from './useCallQuestion';

/** A transfer in which this user brings two others together and can't add anybody else. */
export const isConciergeTransfer = ({ transfer, allowedActions }: CallView): boolean =>
  transfer?.type === 'zel' && !allowedActions.includes('addParticipant');

/** Whom aborting the transfer hangs up on: a target that still rings, else the party whom the user hears. */
export function getPartiesOfAbort({ participants, initialParticipant }: CallView) {
  const dropped =
    participants.find(({ role, establishedAt }) => role === 'TARGET' && establishedAt === null) ??
    participants.find(({ isActiveLine }) => isActiveLine) ??
    initialParticipant;
  return { dropped, kept: participants.find((party) => party !== dropped) };
}

/** What the user can do with the running call, whichever button, menu or shortcut asks for it. */
export function useCallCommands(call: CallView) {
  const dispatch = useAppDispatch();
  const { showSnackbar } = useSnackbar();
  const region = useCurrentUser().getPhoneNumberRegion();
  const ask = useCallQuestion(call);
  const { actions, inboxEventIdentifier, phoneId } = call;

  const attempt = async (failure: string, request: () => Promise<void>, isShown = false) => {
    try {
      await request();
    } catch (error) {
      callLogger.error(failure, error);
      if (isShown) showSnackbar(t(k.global_notification_genericError), NotificationTone.CRITICAL);
    }
  };
  const stopTransfer = () => attempt('Could not stop warm transfer', actions.stopWarmTransfer, true);

  return {
    toggleMute: actions.toggleMute,
    toggleHold: () =>
      attempt(
        'Could not toggle hold',
        call.initialParticipant.isActiveLine ? actions.hold : actions.unhold,
        true,
      ),
    // The engine itself tells the user when the PBX refuses these.
    swap: () => attempt('Could not switch participants', actions.switchParticipants),
    startConference: () => attempt('Could not start conference', actions.startConference),
    terminate: () => attempt('Could not end the call', call.terminate),

    chooseTransferTarget: () =>
      dispatch(
        showDialog({
          type: 'omnibar',
          params: {
            searchType: 'addParticipant',
            channelId: inboxEventIdentifier.channelId,
            channelPhoneId: phoneId,
            callStartingPoint: 'Call Add Participant',
          },
        }),
      ),

    /** Asks first when that ends the call with the party whom the call began with. */
    abortTransfer() {
      const { dropped, kept } = getPartiesOfAbort(call);
      const endsFirstCall = isConciergeTransfer(call) && dropped.role === 'INITIAL' && dropped.isActiveLine;
      if (!endsFirstCall) return void stopTransfer();
      const names = [dropped, kept].map((party) => getParticipantName(party, region) || t(k.global_unknown));
      ask({
        text: t(k.call_confirmDialog_abortTransfer_initialActive_text, ...names),
        actionLabel: t(k.call_confirmDialog_abortTransfer_initialActive_action),
        critical: true,
        onAction: stopTransfer,
      });
    },
  };
}

export type CallCommands = ReturnType<typeof useCallCommands>;
