/*
 * Builds the settings whose change ends in a restart, and the reload itself. Each `setSetting`
 * changes nothing by itself: it hands `showConfirm` a request, and the work happens in `onAction`
 * once the user agrees. The name settings save, flush the analytics and reload through
 * `restartPage`, while the language setting leaves the restart to the function it was created
 * with.
 */
import { k, type Language, type TranslationEntry, t } from '@/i18n';
import { localStore } from '@/shared/localStore';
import { flushAnalytics } from '../analytics/amplitude';
import { appLogger } from '../logging/loggers';
import { within } from '../waiting';
import type { PlatformSettings } from './platform';
import { settingsEvents } from './settingsEvents';

const ANALYTICS_LIMIT_MS = 2000;

/** For a reload that the browser needn't ask about. */
export function restartPage(): void {
  // Emitted before the reload, because listeners have to hear of it while the page still runs.
  settingsEvents.emit('restarting');
  window.location.reload();
}

type NameSetting = PlatformSettings['contactNameFormat'];

/** The page is loaded anew once the change is stored, since names are formatted all over the app. */
const createNameSetting = (name: string, question: TranslationEntry): NameSetting => ({
  supported: () => true,
  setSetting: (showConfirm, save) =>
    showConfirm({
      text: t(question),
      actionLabel: t(k.global_button_saveSettingsAndRestart_label),
      onAction: async () => {
        try {
          // A rejected save jumps to the `catch`, so the page is not reloaded and the old setting
          // stays in view.
          await save();
          await within(ANALYTICS_LIMIT_MS, Promise.resolve(flushAnalytics()), () => {});
          restartPage();
        } catch (error) {
          appLogger.error(`Failed to save ${name}`, error);
        }
      },
    }),
});

export const contactNameFormat = createNameSetting(
  'contactNameFormat',
  k.settingsPreferences_nameFormat_dialog_text,
);
export const sortContactsBy = createNameSetting('sortContactsBy', k.settingsPreferences_sortBy_dialog_text);

/** `restart` is what the place the app runs in does to show the new language. */
export function createLanguageSetting(
  restart: (language: Language) => void,
): PlatformSettings['preferredLanguage'] {
  const apply = (language: Language) => {
    document.documentElement.lang = language.toLowerCase();
    // Stored before `restart`, since the page may not live on after it and the new one has to find
    // the language.
    localStore.setItem('language', language);
    restart(language);
  };
  return {
    supported: () => true,
    apply,
    setSetting: (language, showConfirm, sync) =>
      showConfirm({
        text: t(k.settingsPreferences_select_language_dialog_text),
        actionLabel: t(k.global_button_saveSettingsAndRestart_label),
        onAction: async () => {
          // A failed sync is logged and the language still applies on this device. Without a
          // `sync` the whole chain is skipped and the `await` passes at once.
          await sync?.().catch((error: unknown) =>
            appLogger.error('Failed to sync language to App Web', error),
          );
          apply(language);
        },
      }),
  };
}
