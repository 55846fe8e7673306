/*
 * Names the owner of a call above its box. Until the owner is resolved a skeleton holds the place;
 * one who has left becomes plain text, and anyone else a button that opens their contact in the
 * slide-over.
 */
import { useContactById } from '@/renderer/contacts/useContactById';
import { getColleagueId } from '@/renderer/core/crm/contactRecord';
import { setCurrentSlideover, useAppDispatch } from '@/renderer/store';
import { Avatar, Skeleton } from '@/renderer/ui';
import { useEventOwner } from '../../detail/useEventOwner';
import pane from '../../pane.module.css';
import styles from './ThreadEvent.module.css';

/** The colleague who had the call. */
export function EventOwner({ ownerId }: { ownerId: string }) {
  const dispatch = useAppDispatch();
  const owner = useEventOwner(ownerId);
  // The contact is looked up only for an owner known to be still there. While the owner loads,
  // hasLeft is undefined, not false, so no id is passed.
  const { contact } = useContactById(owner?.hasLeft === false ? getColleagueId(ownerId) : undefined);

  if (!owner) return <Skeleton type="text" width={96} height={20} />;
  const { name, avatarUrl, hasLeft } = owner;
  if (hasLeft) {
    return (
      <p className={styles.owner}>
        <Avatar type="unknown" size="xxsmall" name={name} />
        {name}
      </p>
    );
  }
  // Until the contact has loaded, a click does nothing.
  const showContact = () =>
    contact && dispatch(setCurrentSlideover({ type: 'contactDetail', params: { contact } }));
  return (
    <button type="button" className={styles.owner} onClick={showContact}>
      <Avatar type="contact" size="xxsmall" name={name} src={avatarUrl} />
      <span className={pane.oneLine}>{name}</span>
    </button>
  );
}
