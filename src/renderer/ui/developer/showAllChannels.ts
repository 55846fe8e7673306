const STORAGE_KEY = 'showAllChannels';

export const isShowingAllChannels = () => localStorage.getItem(STORAGE_KEY) === 'true';

/** The channel listener reads the key when it starts, hence the reload. */
export function toggleShowAllChannels() {
  if (isShowingAllChannels()) localStorage.removeItem(STORAGE_KEY);
  else localStorage.setItem(STORAGE_KEY, 'true');
  window.location.reload();
}
