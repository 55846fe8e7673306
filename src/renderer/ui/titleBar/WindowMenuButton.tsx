import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import { PlatformBridge } from '@/renderer/core/platform';
import styles from './WindowMenuButton.module.css';

/** Opens the application menu, which Windows has no other place for. */
export const WindowMenuButton = () => (
  <button
    type="button"
    aria-label={t(k.global_button_openContextMenu_alt)}
    className={styles.button}
    onClick={() => PlatformBridge.openMenu()}
  >
    <Icons.ContextMenuAlt size={20} />
  </button>
);
