import { z } from 'zod';
import { SessionError, SessionErrorCode } from './sessionError';

/** The part of `state` that tells the window which a frame has opened from any other page. */
const FRAME_MARK = 'frame.';
const AnswerSchema = z.object({ type: z.literal('signInAnswer'), search: z.string() });
type Answer = z.output<typeof AnswerSchema>;

export const isFramed = () => window.parent !== window;
export const markForFrame = (state: string) => FRAME_MARK + state;

let signInWindow: Window | null = null;

/**
 * In a frame on another site browsers keep the login server from its cookies. The sign-in then runs in a window of its
 * own, and the frame goes on with the answer as if it had been there itself.
 */
export async function signInFromFrame(createAddress: () => Promise<URL>): Promise<void> {
  // Each frame has one of its own: under a shared name, a second frame would take the first one's over.
  signInWindow?.close();
  // Before any waiting: browsers let a page open a window only right after a click.
  signInWindow = window.open('about:blank', '_blank', 'popup,width=520,height=640');
  if (!signInWindow) {
    throw new SessionError(SessionErrorCode.LOGIN_REFUSED, 'The browser opens no window for the sign-in');
  }
  window.addEventListener('message', takeAnswer);
  try {
    signInWindow.location.replace(await createAddress());
  } catch (error) {
    signInWindow.close();
    throw error;
  }
}

function takeAnswer({ source, origin, data }: MessageEvent) {
  const answer = AnswerSchema.safeParse(data);
  if (source !== signInWindow || origin !== window.location.origin || !answer.success) return;
  window.location.search = answer.data.search;
}

/** In such a window: hands the login server's answer to the frame. False on any other page. */
export function handAnswerToFrame(): boolean {
  const { search, origin } = window.location;
  const isForFrame = new URLSearchParams(search).get('state')?.startsWith(FRAME_MARK) && !isFramed();
  if (!isForFrame || !window.opener) return false;
  const answer: Answer = { type: 'signInAnswer', search };
  window.opener.postMessage(answer, origin);
  window.close();
  return true;
}
