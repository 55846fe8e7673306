/*
 * Takes a link apart and hands its value to the matching handler. `routeDeepLink` splits the
 * address into scheme, action and target; `tel:` goes straight to `call`, the other schemes
 * through `followAction`. Each branch ends in `pass`, which runs the handler only for a valid
 * value and reports the validity back, so that one place logs the refusals.
 */
import { getBuildSettings } from '@/renderer/data';
import { appLogger } from '../logging/loggers';
import { decodeOrEmpty, parseOutsideNumber } from './parseOutsideNumber';

/** The dialogs that a link can open. */
type DeepLinkDialog =
  | { type: 'settings'; subPath?: string }
  | { type: 'feedback' }
  | { type: 'intro'; params: { announcements: 'new' } };

export type DeepLinkHandlers = {
  onCall?: (phoneNumber: string) => void;
  onAcceptCall?: (callId: string) => void;
  onRejectCall?: (callId: string) => void;
  onDialog?: (dialog: DeepLinkDialog) => void;
  onIntegrationConnected?: (integrationName: string) => void;
  onMagicLink?: (address: string) => void;
  showWindow?: () => void;
};

const CALL_ID = /^[\w.@:-]{1,200}$/;
const PATH_SEGMENT = /^[\w-]{1,60}$/;

/** Links come from anywhere, so each value is checked, and what doesn't fit is refused without repeating it in the log. */
export function routeDeepLink(address: string, handlers: DeepLinkHandlers): void {
  // Without a match `scheme` and `rest` stay undefined, the action becomes empty and the link
  // counts as refused.
  const [, scheme, rest] = address.match(/^(parlona|tavix|tel):(?:\/\/)?(.*)$/is) ?? [];
  const [action = '', ...segments] = (rest ?? '').replace(/\/$/, '').split('/').map(decodeOrEmpty);
  const target = segments.join('/');
  const isDone =
    scheme?.toLowerCase() === 'tel'
      ? call([action, ...segments].join('/').split(';')[0]!, handlers)
      : scheme !== undefined && followAction(action, target, handlers);
  if (!isDone)
    appLogger.warn(`Refused a link with the action ${PATH_SEGMENT.test(action) ? action : 'unknown'}`);
}

function followAction(action: string, target: string, handlers: DeepLinkHandlers): boolean {
  switch (action) {
    case 'call':
      return call(target, handlers);
    case 'acceptCall':
      return pass(CALL_ID.test(target), () => handlers.onAcceptCall?.(target));
    case 'rejectCall':
      return pass(CALL_ID.test(target), () => handlers.onRejectCall?.(target));
    case 'magicLink':
      return pass(isLoginServerAddress(target), () => handlers.onMagicLink?.(target));
    case 'login-redirect':
      return pass(true, () => handlers.showWindow?.());
    case 'integrationConnected':
      return pass(PATH_SEGMENT.test(target), () => {
        handlers.onIntegrationConnected?.(target);
        handlers.onDialog?.({ type: 'settings', subPath: `integrations/${target}/detail` });
      });
    case 'open':
      return open(target, handlers);
    default:
      return false;
  }
}

function open(target: string, { onDialog, showWindow }: DeepLinkHandlers): boolean {
  // Segments after the second are ignored. An escaped `../../x` was decoded before, so here it
  // yields the `subPath` `..`, which the pattern refuses.
  const [name, subPath] = target.split('/');
  const dialog: DeepLinkDialog | undefined =
    name === 'settings' && (!subPath || PATH_SEGMENT.test(subPath))
      ? { type: 'settings', ...(subPath && { subPath }) }
      : name === 'feedback'
        ? { type: 'feedback' }
        : name === 'intro'
          ? { type: 'intro', params: { announcements: 'new' } }
          : undefined;
  return pass(dialog !== undefined, () => {
    // The window comes first, so that the dialog opens in one the user can see.
    showWindow?.();
    onDialog?.(dialog!);
  });
}

function call(text: string, { onCall }: DeepLinkHandlers): boolean {
  const phoneNumber = parseOutsideNumber(text);
  return pass(phoneNumber !== undefined, () => onCall?.(phoneNumber!));
}

/** A sign-in link may lead nowhere but to the login server that this build is set up for. */
export const isLoginServerAddress = (address: string) =>
  URL.canParse(address) && new URL(address).href.startsWith(`${getBuildSettings().VITE_LOGIN_BASE_URL}/`);

/**
 * The result tells whether the value was valid, not whether a handler exists: a good link without
 * a handler does nothing and isn't logged as refused.
 */
function pass(isValid: boolean, follow: () => void) {
  if (isValid) follow();
  return isValid;
}
