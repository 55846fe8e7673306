import { showDialog, useAppDispatch, useDialogState } from '@/renderer/store';
import { useDialOrTransfer } from './useDialOrTransfer';

/** Opens the omnibar for what a number would be used for now: a call, or a transfer of the running one. */
export function useOmnibarOpener() {
  const dispatch = useAppDispatch();
  const { currentDialog, isAnimatingOut } = useDialogState();
  const { dialType } = useDialOrTransfer('');
  const openOmnibar = () => {
    // The open omnibar answers the same shortcut by closing.
    if (currentDialog?.type === 'omnibar' && isAnimatingOut !== 'omnibar') return;
    const params = { searchType: 'addParticipant', callStartingPoint: 'Omnibar' };
    dispatch(showDialog({ type: 'omnibar', ...(dialType === 'transfer' && { params }) }));
  };
  return { dialType, openOmnibar };
}
