/*
 * Shows one confirm request and lets it be decided once. ConfirmDialog holds the decision and the
 * running state; ConfirmContent draws the text, checkbox and buttons and reports back. The confirm
 * button runs the request's action, waits if that returns a promise, then hides the dialog, while
 * Cancel, Escape and the backdrop compete for the same decision. State is kept as the request it
 * belongs to, so a new request starts afresh without a remount.
 */
import { Dialog } from '@base-ui/react/dialog';
import { useEffect, useRef, useState } from 'react';
import { k, t } from '@/i18n';
import { appLogger } from '@/renderer/core/logging';
import {
  type AppDispatch,
  type ConfirmDialogRequest,
  hideDialog,
  type RootState,
  useAppDispatch,
} from '@/renderer/store';
import { Button } from '../controls/button/Button';
import { ButtonType } from '../controls/button/buttonTypes';
import { Checkbox } from '../controls/checkbox/Checkbox';
import styles from './ConfirmDialog.module.css';
import { DialogShell } from './DialogShell';
import { useDialogTitleId } from './useDialogTitleId';

type ConfirmDialogProps = {
  /** May change while the dialog is open: a new request replaces the shown one. */
  request: ConfirmDialogRequest;
  animatingOut: boolean;
};

export function ConfirmDialog({ request, animatingOut }: ConfirmDialogProps) {
  const dispatch = useAppDispatch();
  // A ref, because a second click before the next render must already see the decision. It holds
  // the request and not a boolean, so a replacing request counts as undecided without a reset.
  const decidedRequest = useRef<ConfirmDialogRequest>(null);
  const [runningRequest, setRunningRequest] = useState<ConfirmDialogRequest>();

  /** The first of action and cancel wins: Escape leaves a running action alone and cancels nothing. */
  function decide() {
    if (decidedRequest.current === request) return false;
    decidedRequest.current = request;
    return true;
  }

  async function act(checked: boolean) {
    if (!decide()) return;
    try {
      const running = request.params.onAction(checked);
      if (running) {
        // An action that returns nothing skips the loading state and goes straight on to the
        // hiding.
        setRunningRequest(request);
        await running;
      }
    } catch (error) {
      // A throw and a rejection both end here, and the dialog then closes as it does after a
      // success.
      appLogger.error('A confirmed action failed', error);
    }
    dispatch(hideConfirmDialog(request));
  }

  // Without an onDismiss of its own, a request treats Escape and the backdrop like Cancel.
  const { onCancel, onDismiss = onCancel } = request.params;

  return (
    <DialogShell type="confirm" animatingOut={animatingOut} onClose={() => decide() && onDismiss?.()}>
      <ConfirmContent
        request={request}
        isBusy={runningRequest === request}
        onAction={act}
        onCancel={() => {
          if (decide()) onCancel?.();
          dispatch(hideConfirmDialog(request));
        }}
      />
    </DialogShell>
  );
}

type ConfirmContentProps = {
  request: ConfirmDialogRequest;
  isBusy: boolean;
  onAction: (checked: boolean) => void;
  onCancel: () => void;
};

function ConfirmContent({ request, isBusy, onAction, onCancel }: ConfirmContentProps) {
  const { title, text, checkboxLabel, critical = false, actionLabel, cancelLabel } = request.params;
  const titleId = useDialogTitleId();
  const content = useRef<HTMLDivElement>(null);
  const [checkedRequest, setCheckedRequest] = useState<ConfirmDialogRequest>();
  // A tick counts for its own request only: when another one replaces it, the box starts unticked.
  const isChecked = checkedRequest === request;

  // biome-ignore lint/correctness/useExhaustiveDependencies: each request is a dialog of its own.
  useEffect(() => {
    const frame = requestAnimationFrame(() => {
      // The first match in document order is the checkbox if there is one, otherwise the action
      // button.
      const first = content.current?.querySelector<HTMLElement>('[role=checkbox], button');
      first?.focus({ focusVisible: true } as FocusOptions);
    });
    // A request replaced within the frame must not move the focus afterwards.
    return () => cancelAnimationFrame(frame);
  }, [request]);

  return (
    <div ref={content} className={styles.confirm}>
      <div className={styles.text}>
        <h2 id={titleId} className={title ? styles.title : 'sr-only'}>
          {title || t(k.dialog_confirm_ariaLabel)}
        </h2>
        <Dialog.Description render={<div />}>{text}</Dialog.Description>
      </div>
      {checkboxLabel && (
        <Checkbox
          label={checkboxLabel}
          checked={isChecked}
          onCheckedChange={(checked) => setCheckedRequest(checked ? request : undefined)}
          disabled={isBusy}
        />
      )}
      <footer className={styles.footer}>
        <Button
          buttonType={ButtonType.PRIMARY}
          critical={critical}
          loading={isBusy}
          onClick={() => onAction(isChecked)}
        >
          {actionLabel ?? t(critical ? k.global_button_delete_label : k.global_button_confirm_label)}
        </Button>
        <Button buttonType={ButtonType.QUIET} disabled={isBusy} onClick={onCancel}>
          {cancelLabel ?? t(k.global_button_cancel_label)}
        </Button>
      </footer>
    </div>
  );
}

/** A late end of an action must not close the dialog that has taken its place. */
const hideConfirmDialog =
  (request: ConfirmDialogRequest) => (dispatch: AppDispatch, getState: () => RootState) => {
    if (getState().dialog.confirmDialog === request) dispatch(hideDialog('confirm'));
  };
