import type { ReactNode } from 'react';
import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import type { ContactRecord } from '@/renderer/core/crm/contactRecord';
import type { Favorite } from '@/renderer/store';
import { ProfileBlock, useFocusWhen } from '@/renderer/ui';
import { ContactRowSkeleton } from '../rows/ContactRowSkeleton';
import styles from '../rows/contactRow.module.css';
import { useContactById } from '../useContactById';
import { useFavoriteNameBackfill } from './useFavoriteNameBackfill';

type FavoriteContactRowProps = {
  favorite: Favorite;
  avatarSize: 'small' | 'xsmall';
  /** For the rows that stand in for the contact, so that the arrow keys can pass them. */
  isFocused?: boolean;
  children: (contact: ContactRecord) => ReactNode;
};

/** Loads the contact of a favourite, and stands in for it while it is loading, gone or out of reach. */
export function FavoriteContactRow({
  favorite,
  avatarSize,
  isFocused = false,
  children,
}: FavoriteContactRowProps) {
  const { contact, isMissing, error, reload } = useContactById(favorite.contactId);
  useFavoriteNameBackfill(favorite, contact);
  const row = useFocusWhen<HTMLButtonElement>(isFocused && (isMissing || !!error));
  const title = favorite.displayName ?? '';

  if (contact) return children(contact);
  if (isMissing) {
    return (
      <button ref={row} type="button" aria-disabled="true" className={styles.row}>
        <ProfileBlock title={title} avatar={{ type: 'invalid_favorite', size: avatarSize, tooltip: false }} />
      </button>
    );
  }
  if (!error) return <ContactRowSkeleton avatarSize={avatarSize} />;
  return (
    <button ref={row} type="button" className={styles.row} onClick={reload}>
      <ProfileBlock
        title={title}
        subTitle={t(k.global_pendrel_BRIDGE_ERROR)}
        avatar={{ type: 'contact', size: avatarSize }}
      />
      <Icons.Refresh size={16} />
      <span className="sr-only">{t(k.appMenu_contextButton_reload)}</span>
    </button>
  );
}
