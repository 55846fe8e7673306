import { localStore } from '@/shared/localStore';

const STORAGE_KEY = 'showAllChannels';

export const isShowingAllChannels = () => localStore.getItem(STORAGE_KEY) === 'true';

/** The channel listener reads the key when it starts, hence the reload. */
export function toggleShowAllChannels() {
  if (isShowingAllChannels()) localStore.removeItem(STORAGE_KEY);
  else localStore.setItem(STORAGE_KEY, 'true');
  window.location.reload();
}
