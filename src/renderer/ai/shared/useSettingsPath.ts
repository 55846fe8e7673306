import { useLocation } from 'react-router';
import { buildDialogPath } from '@/renderer/ui';

/** The path of a settings page above the current screen. */
export const useSettingsPath = (subPath: string) =>
  `${buildDialogPath(useLocation().pathname, 'settings')}/${subPath}`;
