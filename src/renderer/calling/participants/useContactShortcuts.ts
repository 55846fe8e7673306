/*
 * Binds two shortcuts to the party on the active line, one for a new contact and one for adding
 * the number to an existing contact. Both work while a call rings or is established.
 */
import { extractDialableCharacters } from '@/renderer/core/numbers/phoneNumbers';
import { showDialog, useAppDispatch } from '@/renderer/store';
import type { CallView } from '@/renderer/telephony/react';
import { HotkeyScope, useShortcut } from '@/renderer/ui';
import { useContactCreation } from './useContactCreation';

/** The shortcuts that save the party whom the user hears as a contact. */
export function useContactShortcuts(call: CallView): void {
  const dispatch = useAppDispatch();
  const createContact = useContactCreation(call);
  const participant = call.participants.find(({ isActiveLine }) => isActiveLine);
  const phoneNumber = participant && extractDialableCharacters(participant.phoneNumber);
  const scopes = [HotkeyScope.CALL_INCOMING, HotkeyScope.CALL_ESTABLISHED];

  useShortcut('contact.create', () => participant && createContact?.(participant, 'Shortcut'), {
    scopes,
    enabled: !!createContact && !!participant,
  });
  // Adding a number writes to a contact too, so this shortcut needs createContact to exist
  // although it never calls it. An empty phoneNumber turns off this shortcut alone.
  useShortcut(
    'contact.addNumber',
    () => phoneNumber && dispatch(showDialog({ type: 'add-to-contact', params: { phoneNumber } })),
    { scopes, enabled: !!createContact && !!phoneNumber },
  );
}
