/*
 * Turns click-to-dial messages posted to the window into calls. A message has to pass the sender
 * check, the schema and `parseOutsideNumber`, in that order, before `onCall` gets the cleaned
 * number. The caller must run the returned function to stop listening.
 */
import { z } from 'zod';
import { appLogger } from '../logging/loggers';
import { parseOutsideNumber } from './parseOutsideNumber';

const Click2DialSchema = z.object({
  type: z.literal('click2Dial'),
  payload: z.object({ phoneNumber: z.string() }),
});

/** The browser extension posts its numbers into the page itself, so only the page's own window counts as sender. */
export function handleExtensionClick2Dial(onCall: (phoneNumber: string) => void) {
  const listener = ({ source, origin, data }: MessageEvent) => {
    if (source !== window || origin !== window.location.origin) return;
    const message = Click2DialSchema.safeParse(data);
    // Other scripts post messages to the same window, so one of another shape is dropped without a
    // log entry.
    if (!message.success) return;
    const phoneNumber = parseOutsideNumber(message.data.payload.phoneNumber);
    if (!phoneNumber) return appLogger.warn('Refused the number of a click2Dial message');
    appLogger.info('Received click2Dial message from extension', { phoneNumber });
    onCall(phoneNumber);
  };
  window.addEventListener('message', listener);
  return () => window.removeEventListener('message', listener);
}
