import { k, t } from '@/i18n';
import type { ConfirmRequest } from '@/renderer/core/platform';
import { showDialog, useAppDispatch } from '@/renderer/store';
import { buildConfirmDialogRequest, useIsReloadAsked } from '@/renderer/ui';

/** How the settings that restart the app ask the user first. It is the only question, so it names unsaved text too. */
export function useConfirmRestart() {
  const dispatch = useAppDispatch();
  const isAtWork = useIsReloadAsked();
  return ({ text, actionLabel, onAction }: ConfirmRequest) => {
    const question = isAtWork ? t(k.global_confirmdialog_end_text) : text;
    void dispatch(showDialog(buildConfirmDialogRequest(question, actionLabel, onAction)));
  };
}
