import type { Timestamp } from '@/renderer/data';
import type { Webuser } from '../slices/accountSlice';

/** Each kind of PBX publishes the presence in a field of its own. */
export const getWebuserStatus = (webuser: Webuser | undefined, hasZelPbx: boolean | null) =>
  (hasZelPbx ? webuser?.zelPbxStatus : webuser?.userStatus) ?? undefined;

export const isDndWithFollowUp = (webuser: Webuser | undefined): boolean =>
  !!webuser?.dnd?.isActive && !!webuser.followUp?.isActive;

export type FollowUpState = {
  isActive: boolean;
  /** A call that comes in or runs takes the follow-up's place; one that the user makes belongs to it. */
  isVisible: boolean;
  validUntil: Timestamp | undefined;
  lastUpdatedAt: Timestamp | undefined;
};

/** The time after a contact-center call in which no further call of the queue reaches the user. */
export function getFollowUpState(webuser: Webuser | undefined, activeCallDirection?: string): FollowUpState {
  const isActive = !!webuser?.followUp?.isActive;
  const isOnThePhone = webuser?.zelPbxStatus === 'RINGING' || webuser?.zelPbxStatus === 'BUSY';
  return {
    isActive,
    isVisible: isActive && (!isOnThePhone || activeCallDirection === 'OUTGOING'),
    validUntil: webuser?.followUp?.validUntil ?? webuser?.zelPbxStatusValidUntil ?? undefined,
    lastUpdatedAt: webuser?.zelPbxStatusLastUpdatedAt ?? undefined,
  };
}
