import type { ConfirmRequest } from '@/renderer/core/platform';
import { showDialog, useAppDispatch } from '@/renderer/store';
import { buildConfirmDialogRequest } from '@/renderer/ui';

/** How the settings that restart the app ask the user first. */
export function useConfirmRestart() {
  const dispatch = useAppDispatch();
  return ({ text, actionLabel, onAction }: ConfirmRequest) =>
    void dispatch(showDialog(buildConfirmDialogRequest(text, actionLabel, onAction)));
}
