/*
 * Lays out the control specimens in three columns under a header with theme and language tabs, and
 * puts the larger surfaces such as dialogs and slide-overs below them. Neither header choice is
 * kept in component state. A theme goes to the platform settings, while the theme shown comes from
 * the theme hook. A language goes to local storage and takes effect through a page reload.
 */
import { getInterfaceLanguage } from '@/i18n';
import { PlatformBridge } from '@/renderer/core/platform';
import { Tab, Tabs, useTheme } from '@/renderer/ui';
import { localStore } from '@/shared/localStore';
import styles from './Gallery.module.css';
import { Surfaces } from './Surfaces';
import { AvatarSection } from './sections/AvatarSection';
import { ButtonSection } from './sections/ButtonSection';
import { CallCardSection } from './sections/CallCardSection';
import { CallSection } from './sections/CallSection';
import { FieldSection } from './sections/FieldSection';
import { IconSection } from './sections/IconSection';
import { IllustrationSection } from './sections/IllustrationSection';
import { LayoutSection } from './sections/LayoutSection';
import { ListSection } from './sections/ListSection';
import { MarkSection } from './sections/MarkSection';
import { MenuSection } from './sections/MenuSection';
import { WaitingSection } from './sections/WaitingSection';

/** Every control in every state, for whoever works on one; not part of the shipped app. */
export function Gallery() {
  const theme = useTheme();
  // The value must be stored before the reload, because the new page load reads the language
  // afresh. A re-render alone would not be enough: main.tsx sets the lang attribute of the
  // document once, at start-up. The stored value is that of the tab, so choosing Deutsch stores
  // 'DE'.
  const setLanguage = (language: string) => {
    localStore.setItem('language', language);
    location.reload();
  };
  return (
    <>
      <header className={styles.header}>
        <h1>Gallery of controls</h1>
        <Tabs
          ariaLabel="Theme"
          value={theme}
          onValueChange={(chosen) =>
            PlatformBridge.settings.theme.setSetting(chosen === 'dark' ? 'dark' : 'light')
          }
        >
          <Tab value="light">Light</Tab>
          <Tab value="dark">Dark</Tab>
        </Tabs>
        <Tabs ariaLabel="Language" value={getInterfaceLanguage()} onValueChange={setLanguage}>
          <Tab value="EN">English</Tab>
          <Tab value="DE">Deutsch</Tab>
        </Tabs>
      </header>
      <main className={styles.columns}>
        <div>
          <ButtonSection />
          <CallSection />
          <FieldSection />
          <MarkSection />
          <MenuSection />
          <WaitingSection />
        </div>
        <div>
          <AvatarSection />
          <ListSection />
          <LayoutSection />
          <IllustrationSection />
        </div>
        <div className={styles.wide}>
          <CallCardSection />
          <IconSection />
        </div>
      </main>
      <Surfaces />
    </>
  );
}
