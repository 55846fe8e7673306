import { k, t } from '@/i18n';
import { isAnonymousNumber } from '@/renderer/core/numbers/phoneNumbers';
import { CallError, CallErrorCode } from '../vocabulary';

/** Line breaks would begin another header, the others end the quoted name or the URI. */
const BREAKS_HEADER = /[\p{Cc}"\\<>@;]/u;

/** No number chosen means the same as a withheld one. */
const isAnonymousPhoneNumber = (number: string | undefined): boolean =>
  !number || isAnonymousNumber(number) || number === t(k.global_description_anonymous);

/** The header lines that tell the PBX which of the user's numbers the called party may see. */
export function createIdentityHeaders(caller: {
  phoneId: string | undefined;
  channelId: string | undefined;
  sipServer: string;
}): string[] {
  const isAnonymous = isAnonymousPhoneNumber(caller.phoneId);
  const user = isAnonymous ? 'anonymous' : caller.phoneId?.replace('+', '');
  if (BREAKS_HEADER.test(`${caller.channelId}${user}`)) {
    throw new CallError(CallErrorCode.DIAL_FAILED, 'The channel or caller id is not valid in a SIP header');
  }
  const identity = `P-Preferred-Identity: "${caller.channelId ?? ''}" <sip:${user}@${caller.sipServer}>`;
  return isAnonymous ? ['privacy: id', identity] : [identity];
}
