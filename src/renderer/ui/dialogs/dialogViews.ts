import type { RoutedDialogType } from '@/renderer/store';
import { LazyViews } from '../lazyViews';

/** What every routed dialog gets from the router. */
export type DialogViewProps = {
  /** Leaves the dialog at once, for the dialog's own close, cancel and done controls. */
  closeDialog: () => void;
};

type DialogViews = Record<Exclude<RoutedDialogType, 'add-to-contact'>, DialogViewProps> & {
  'add-to-contact': DialogViewProps & { phoneNumber: string };
};

export const dialogViews = new LazyViews<DialogViews>();

dialogViews.register({
  feedback: async () => (await import('../feedback/FeedbackDialog')).FeedbackDialog,
  'call-rating': async () => (await import('../feedback/CallRatingDialog')).CallRatingDialog,
});
