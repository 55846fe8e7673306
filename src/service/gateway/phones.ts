/*
 * Keeps the connection state of a person's phones in the documents. It changes in two ways: by a
 * request for a single phone, or when the person joins or leaves the push service, if their user
 * document asks for that. Both end in the same helper.
 */
import { z } from 'zod';
import type { Person, ServiceContext } from '../backEnd';
import { Refusal } from '../http';
import { route } from '../router';

/** An app that is only loading anew is back within this. */
const CLOSED_AFTER_MS = 5000;

/** The connections of the classic PBX's phones: the user's own switch, and "offline when the app is closed". */
export function createPhoneRoutes({ documents, push, later }: ServiceContext) {
  const phonesOf = ({ uid }: Person) => `users/${uid}/phones`;
  // Only a disconnection the user chose sets the flag; connecting again clears it.
  const setConnection = (path: string, isConnected: boolean, isUserConfigured: boolean) =>
    documents.update(path, {
      state: isConnected ? 'REGISTER_SUCCESS' : 'UNREGISTER_SUCCESS',
      isDisconnectedByUser: !isConnected && isUserConfigured,
    });

  function followApp(person: Person) {
    if (!documents.get(`users/${person.uid}`)?.turnPhonesOfflineOnDisconnect) return;
    // Any listed device whose platform isn't `Desktop` keeps the person reachable, even with no
    // app connected.
    const isReachable =
      push.members().some((member) => member.person?.uid === person.uid) ||
      documents.list(`users/${person.uid}/devices`).some(({ data }) => data.platform !== 'Desktop');
    // Only phones in the opposite state are switched, and not those the user disconnected. When
    // the app closes, REGISTER_SUCCESS becomes UNREGISTER_SUCCESS with the flag false, so joining
    // again brings the phone back.
    const stateToLeave = isReachable ? 'UNREGISTER_SUCCESS' : 'REGISTER_SUCCESS';
    for (const { id, data } of documents.list(phonesOf(person))) {
      if (data.state === stateToLeave && !data.isDisconnectedByUser)
        setConnection(`${phonesOf(person)}/${id}`, isReachable, false);
    }
  }
  push.people.on('joined', followApp);
  // No timer needs cancelling, because followApp looks at the members afresh when it runs and
  // finds somebody who has returned.
  push.people.on('left', (person) => later(CLOSED_AFTER_MS, () => followApp(person)));

  return [
    route(
      'PATCH /gateway/phone/:id/connection',
      { body: z.object({ isConnected: z.boolean(), isUserConfigured: z.boolean() }) },
      ({ person, params, body }) => {
        const path = `${phonesOf(person)}/${params.id}`;
        if (!documents.get(path)) throw new Refusal(404, { message: 'No such phone' });
        setConnection(path, body.isConnected, body.isUserConfigured);
      },
    ),
  ];
}
