import { useLocation } from 'react-router';
import { startContactCreation } from '@/renderer/contacts/startContactCreation';
import { getRouteThread } from '@/renderer/core/paths';
import { PlatformBridge } from '@/renderer/core/platform';
import { showDialog, useAppDispatch, useDialogState, useIntegrationsState } from '@/renderer/store';
import { useMultiCall } from '@/renderer/telephony/react';
import { useShortcut } from '@/renderer/ui';

/**
 * The shortcuts of the page. Those for contacts take the number of the open thread. They rest under a dialog, and
 * during a call, whose card has the same ones for the other party.
 */
export function useAppShortcuts(): void {
  const dispatch = useAppDispatch();
  const { pathname } = useLocation();
  const { activeCall } = useMultiCall();
  const { currentDialog } = useDialogState();
  const { grantedFeatures } = useIntegrationsState();
  const thread = getRouteThread(pathname);
  const phoneNumber = thread?.kind === 'number' ? thread.id : undefined;
  const enabled = !activeCall && !currentDialog && grantedFeatures.includes('CONTACT_WRITE');

  const createContact = () => dispatch(startContactCreation('Shortcut', phoneNumber));
  const addNumber = () =>
    phoneNumber && dispatch(showDialog({ type: 'add-to-contact', params: { phoneNumber } }));

  useShortcut('contact.create', createContact, { enabled });
  useShortcut('contact.addNumber', addNumber, { enabled });
  // The desktop shell has it in its menu.
  useShortcut('general.settings', () => dispatch(showDialog({ type: 'settings' })), {
    enabled: PlatformBridge.platform() !== 'desktop',
  });
}
