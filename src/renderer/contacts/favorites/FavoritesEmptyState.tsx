/*
 * Takes the place of the favourites list when it has no entries; its action opens the dialog in
 * which contacts are searched and added as favourites.
 */
import { k, t } from '@/i18n';
import { FavoritesIllustration } from '@/renderer/assets/illustrations';
import { showDialog, useAppDispatch } from '@/renderer/store';
import { EmptyState } from '@/renderer/ui';

export function FavoritesEmptyState() {
  const dispatch = useAppDispatch();
  return (
    <EmptyState
      image={<FavoritesIllustration />}
      title={t(k.favorites_emptyState_title)}
      text={t(k.favorites_emptyState_text)}
      action={{
        text: t(k.favorites_emptyState_action_label),
        onClick: () => dispatch(showDialog({ type: 'favorites' })),
      }}
    />
  );
}
