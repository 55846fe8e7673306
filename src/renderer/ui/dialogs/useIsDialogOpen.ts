import { useAppSelector } from '@/renderer/store';

/** A dialog lies over the slide-over, and the keys belong to it. */
export const useIsDialogOpen = (): boolean =>
  useAppSelector(({ dialog }) => !!(dialog.confirmDialog ?? dialog.currentDialog));
