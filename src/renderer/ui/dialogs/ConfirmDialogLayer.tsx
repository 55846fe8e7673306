import { hideDialogComplete, useAppDispatch, useDialogState } from '@/renderer/store';
import { ErrorBoundary } from '../errors/ErrorBoundary';
import { ConfirmDialog } from './ConfirmDialog';

/** The confirm dialog has no path, because its request holds callbacks. It can lie above a routed dialog. */
export function ConfirmDialogLayer() {
  const dispatch = useAppDispatch();
  const { confirmDialog, isAnimatingOut } = useDialogState();
  if (!confirmDialog) return null;
  return (
    <ErrorBoundary fallback={null} onError={() => dispatch(hideDialogComplete('confirm'))}>
      <ConfirmDialog request={confirmDialog} animatingOut={isAnimatingOut === 'confirm'} />
    </ErrorBoundary>
  );
}
