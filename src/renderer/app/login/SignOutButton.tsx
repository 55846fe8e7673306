import { localLogout, logout } from '@/renderer/core/auth';
import { askBeforeSignOut, useAppDispatch } from '@/renderer/store';
import { Button, type ButtonType, ConfirmDialogLayer } from '@/renderer/ui';

type SignOutButtonProps = { buttonType?: ButtonType; children: string };

/** For a screen that has no other way out, so it signs out here also when the server can't be told. */
export function SignOutButton({ buttonType, children }: SignOutButtonProps) {
  const dispatch = useAppDispatch();
  const signOut = () => logout().catch(localLogout);
  return (
    <>
      <Button buttonType={buttonType} onClick={() => void dispatch(askBeforeSignOut(signOut))}>
        {children}
      </Button>
      <ConfirmDialogLayer />
    </>
  );
}
