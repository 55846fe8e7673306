/*
 * Binds the shortcuts for creating a contact, adding a number to a contact and opening the
 * settings. The two for contacts share one condition and take the phone number from the current
 * route, while the settings depend on the platform alone.
 */
import { useLocation } from 'react-router';
import { amplitudeTrack } from '@/renderer/core/analytics';
import { PlatformBridge } from '@/renderer/core/platform';
import {
  setCurrentSlideover,
  showDialog,
  useAppDispatch,
  useDialogState,
  useIntegrationsState,
} from '@/renderer/store';
import { useMultiCall } from '@/renderer/telephony/react';
import { useShortcut } from '@/renderer/ui';

/** The shortcuts of the page. Those for contacts belong to an open dialog or a call while there is one. */
export function useAppShortcuts(): void {
  const dispatch = useAppDispatch();
  const { pathname } = useLocation();
  const { activeCall } = useMultiCall();
  const { currentDialog } = useDialogState();
  const { grantedFeatures } = useIntegrationsState();
  // On "/number/123/x" this gives "123". On other routes it is undefined: the form for a new
  // contact then opens without a number.
  const phoneNumber = /\/number\/([^/]+)/.exec(pathname)?.[1];
  const enabled = !activeCall && !currentDialog && grantedFeatures.includes('CONTACT_WRITE');

  const createContact = () => {
    amplitudeTrack({
      name: 'Contact Creation Started',
      properties: { contact_creation_starting_point: 'Shortcut' },
    });
    dispatch(setCurrentSlideover({ type: 'contactCreate', params: { phoneNumber } }));
  };
  // Without a number in the route there is nothing to add, so the shortcut does nothing.
  const addNumber = () =>
    phoneNumber && dispatch(showDialog({ type: 'add-to-contact', params: { phoneNumber } }));

  useShortcut('contact.create', createContact, { enabled });
  useShortcut('contact.addNumber', addNumber, { enabled });
  // The desktop shell has it in its menu.
  useShortcut('general.settings', () => dispatch(showDialog({ type: 'settings' })), {
    enabled: PlatformBridge.platform() !== 'desktop',
  });
}
