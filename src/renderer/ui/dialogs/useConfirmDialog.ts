import { useCallback } from 'react';
import { type ConfirmDialogParams, showDialog, useAppDispatch } from '@/renderer/store';

/** Asks the user before something is done; `onAction` does it. */
export function useConfirmDialog(): (question: ConfirmDialogParams) => void {
  const dispatch = useAppDispatch();
  return useCallback((params) => void dispatch(showDialog({ type: 'confirm', params })), [dispatch]);
}
