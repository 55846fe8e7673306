/*
 * Renders a button that asks before it signs out, with logoutAnyway as the step to take. It brings
 * its own dialog layer for the question, so a screen should show one such button at a time.
 */
import { logoutAnyway } from '@/renderer/core/auth';
import { askBeforeSignOut, useAppDispatch } from '@/renderer/store';
import { Button, type ButtonType, ConfirmDialogLayer } from '@/renderer/ui';

type SignOutButtonProps = { buttonType?: ButtonType; children: string };

/** For a screen that has no other way out. */
export function SignOutButton({ buttonType, children }: SignOutButtonProps) {
  const dispatch = useAppDispatch();
  return (
    <>
      <Button buttonType={buttonType} onClick={() => void dispatch(askBeforeSignOut(logoutAnyway))}>
        {children}
      </Button>
      <ConfirmDialogLayer />
    </>
  );
}
