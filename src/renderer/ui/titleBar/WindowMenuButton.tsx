/*
 * Renders the title bar's menu button in one of two ways: if the platform supplies a menu to draw,
 * the app draws it, otherwise a click asks the shell to open its own.
 */
import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import { PlatformBridge } from '@/renderer/core/platform';
import { ErrorBoundary } from '../errors/ErrorBoundary';
import { lazyView } from '../lazyView';
import styles from './WindowMenuButton.module.css';

/**
 * Loaded on demand, so a shell that opens its own menu never fetches this code.
 */
const DrawnWindowMenu = lazyView(async () => (await import('./DrawnWindowMenu')).DrawnWindowMenu);

/** Opens the application menu, which a window without a menu bar has no other place for. */
export function WindowMenuButton() {
  if (PlatformBridge.drawnMenu) {
    return (
      <ErrorBoundary fallback={null}>
        <DrawnWindowMenu source={PlatformBridge.drawnMenu} />
      </ErrorBoundary>
    );
  }
  return (
    <button
      type="button"
      aria-label={t(k.global_button_openContextMenu_alt)}
      className={styles.button}
      onClick={() => PlatformBridge.openMenu()}
    >
      <Icons.ContextMenuAlt size={20} />
    </button>
  );
}
