import { k, t } from '@/i18n';
import { type KeyCombination, Keys } from '@/renderer/core/shortcuts';
import { ShortcutHint } from '@/renderer/ui';
import styles from './OmnibarFooter.module.css';

const Hint = ({ name, combination }: { name: string; combination: KeyCombination }) => (
  <ShortcutHint
    name={name}
    combination={combination}
    variant="secondary"
    interactive={false}
    classname={styles.hint}
  />
);

/** The keys that work right now. */
export const OmnibarFooter = ({ isDetailOpen }: { isDetailOpen: boolean }) => (
  <footer className={styles.footer}>
    <Hint name={t(k.searchDialog_footer_shortcut_arrows)} combination={[Keys.arrowUp, Keys.arrowDown]} />
    <Hint name={t(k.searchDialog_footer_shortcut_enter)} combination={[Keys.enter]} />
    {isDetailOpen ? (
      <Hint name={t(k.global_button_back_label)} combination={[Keys.arrowLeft, Keys.escape]} />
    ) : (
      <Hint name={t(k.omnibar_shortcutHint_moreOptions)} combination={[Keys.arrowRight]} />
    )}
  </footer>
);
