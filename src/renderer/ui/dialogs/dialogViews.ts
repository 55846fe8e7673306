import type { RoutedDialogType } from '@/renderer/store';
import { LazyViews } from '../lazyViews';
import { useHotkey } from '../shortcuts/useHotkey';

/** What every routed dialog gets from the router. */
export type DialogViewProps = {
  /** Leaves the dialog at once, for the dialog's own close, cancel and done controls. */
  closeDialog: () => void;
};

type DialogViews = Record<Exclude<RoutedDialogType, 'add-to-contact'>, DialogViewProps> & {
  'add-to-contact': DialogViewProps & { phoneNumber: string };
};

/** Escape also takes back a dialog that has yet to load. */
function LoadingDialog({ closeDialog }: DialogViewProps) {
  useHotkey('esc', closeDialog);
  return null;
}

export const dialogViews = new LazyViews<DialogViews>(LoadingDialog);

dialogViews.register({
  feedback: async () => (await import('../feedback/FeedbackDialog')).FeedbackDialog,
  'call-rating': async () => (await import('../feedback/CallRatingDialog')).CallRatingDialog,
});
