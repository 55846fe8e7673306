/*
 * Passes the user's phones to the store with every change of their collection, after adding the
 * document id and normalizing the caller id.
 */
import { normalizeStoredPhoneNumber } from '@/renderer/core/numbers/phoneNumbers';
import { collectionPaths } from '@/renderer/core/paths';
import { type PhoneDocument, PhoneDocumentSchema } from '@/renderer/data';
import type { AppDispatch } from '../rootReducer';
import { loadPhones, type Phone } from '../slices/phonesSlice';
import { subscribeToCollection } from './subscribeToCollection';

/**
 * `callerId` is taken out of the rest, so the stored form can't slip through unnormalized. If it
 * is missing or empty, the phone gets no `callerId` key at all, rather than one set to undefined.
 */
const toPhone = ({ callerId, ...phone }: PhoneDocument, id: string): Phone => ({
  ...phone,
  id,
  ...(callerId && { callerId: normalizeStoredPhoneNumber(callerId) }),
});

/** For accounts on the classic PBX. */
export const subscribeToPhones = (dispatch: AppDispatch, uid: string): (() => void) =>
  subscribeToCollection({
    path: collectionPaths.phones(uid),
    schema: PhoneDocumentSchema,
    toRecord: toPhone,
    describeInvalid: (id) => `Phone ${id} has invalid format.`,
    errorText: 'Could not subscribe to Phones in Firestore',
    onUpdate: (phones) => dispatch(loadPhones(phones)),
  });
