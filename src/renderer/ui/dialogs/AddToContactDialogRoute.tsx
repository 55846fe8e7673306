/*
 * Hands the phone number from the URL's query to the registered view, as an empty string when the
 * query has none.
 */
import { useSearchParams } from '../hooks/useSearchParams';
import { type DialogViewProps, dialogViews } from './dialogViews';

export function AddToContactDialogRoute({ closeDialog }: DialogViewProps) {
  const query = useSearchParams();
  const AddToContactDialog = dialogViews.get('add-to-contact');
  return (
    AddToContactDialog && (
      <AddToContactDialog phoneNumber={query.get('phoneNumber') ?? ''} closeDialog={closeDialog} />
    )
  );
}
