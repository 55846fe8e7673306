import { dialogEvents } from '@/renderer/store';
import { useEmitterEvent } from '../hooks/useEmitterEvent';

/**
 * For what would cover a dialog, which a shortcut opens as well. The question how a call sounded comes by itself and
 * stays in its corner: it must end nothing that the user is doing.
 */
export const useDialogOpening = (onOpen: () => void): void =>
  useEmitterEvent(dialogEvents, 'onOpen', ({ type }) => type !== 'call-rating' && onOpen());
