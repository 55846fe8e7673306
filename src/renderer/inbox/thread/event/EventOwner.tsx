import { k, t } from '@/i18n';
import { useContactById } from '@/renderer/contacts/useContactById';
import { setCurrentSlideover, useAppDispatch } from '@/renderer/store';
import { Avatar } from '@/renderer/ui';
import { useEventOwner } from '../../detail/useEventOwner';
import pane from '../../pane.module.css';
import styles from './ThreadEvent.module.css';

/** The colleague who had the call. */
export function EventOwner({ ownerId }: { ownerId: string }) {
  const dispatch = useAppDispatch();
  const owner = useEventOwner(ownerId);
  const { contact } = useContactById(owner && `PARLONA_${ownerId}`);

  if (!owner) {
    const text = t(k.contactDialogItemOwner_deactivatedUser_text);
    return (
      <p className={styles.owner}>
        <Avatar type="unknown" size="xxsmall" name={text} />
        {text}
      </p>
    );
  }
  const { name, avatarUrl } = owner;
  const showContact = () =>
    contact && dispatch(setCurrentSlideover({ type: 'contactDetail', params: { contact } }));
  return (
    <button type="button" className={styles.owner} onClick={showContact}>
      <Avatar type="contact" size="xxsmall" name={name} src={avatarUrl} />
      <span className={pane.oneLine}>{name}</span>
    </button>
  );
}
