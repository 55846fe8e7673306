/*
 * Configures the API client with the signed-in user's token and returns the function that asks for
 * the contacts behind phone numbers. Failures reach its caller as rejections.
 */
import type { Auth } from 'firebase/auth';
import { addClientHeaders } from '@/renderer/core/http/requestHeaders';
import { configureDorixClient, DorixClient, DorixRequestError, getBuildSettings } from '@/renderer/data';
import type { FetchPhoneNumberMap } from './ContactLookup';

/** The worker's own client of the integration platform; the page's would bring its login and its logging along. */
export function configureContactsApiClient(auth: Auth): FetchPhoneNumberMap {
  async function authorize(forceRefresh: boolean) {
    if (!auth.currentUser) throw new Error('Nobody is signed in');
    // Without a forced refresh, Firebase hands out its cached token while that is still valid.
    return { authorization: `Bearer ${await auth.currentUser.getIdToken(forceRefresh)}` };
  }

  configureDorixClient({
    baseUrl: getBuildSettings().VITE_PENDREL_BASE_URL,
    headers: async () => ({
      ...Object.fromEntries(addClientHeaders(new Headers())),
      ...(await authorize(false)),
    }),
    async onError(error, sendAgain) {
      if (error instanceof DorixRequestError && error.status === 401) {
        console.warn('Worker: Token issue (401), refreshing and retrying...');
        // A failed refresh is logged and leaves `renewed` undefined, so the original 401 is thrown
        // below.
        const renewed = await authorize(true).catch((cause) =>
          console.error('Worker: Failed to refresh token', cause),
        );
        if (renewed) return sendAgain(renewed);
      }
      console.error('Worker: API Error', error);
      // Has to throw on: ContactLookup takes a rejection as the sign to ask again later.
      throw error;
    },
  });

  return async (phoneNumbers) => (await DorixClient.Contacts.getPhoneNumberMap({ phoneNumbers })).data.map;
}
