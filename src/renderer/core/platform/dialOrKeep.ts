import { z } from 'zod';

const KEY = 'numberToDial';
/** As for a link that the desktop shell holds until the page is ready: nobody expects the call much later. */
const LIFETIME_MS = 120_000;
const KeptNumberSchema = z.object({ phoneNumber: z.string(), keptAt: z.number() });

/**
 * A number from outside may meet a screen that can't dial, such as the login page. The next one that can gets it, also
 * after the sign-in has loaded the page anew.
 */
export function dialOrKeep(dial: ((phoneNumber: string) => void) | undefined): (phoneNumber: string) => void {
  if (!dial) {
    return (phoneNumber) => sessionStorage.setItem(KEY, JSON.stringify({ phoneNumber, keptAt: Date.now() }));
  }
  const { data } = KeptNumberSchema.safeParse(JSON.parse(sessionStorage.getItem(KEY) ?? 'null'));
  sessionStorage.removeItem(KEY);
  if (data && Date.now() < data.keptAt + LIFETIME_MS) dial(data.phoneNumber);
  return dial;
}
