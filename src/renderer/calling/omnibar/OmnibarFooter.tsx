import { k, t } from '@/i18n';
import { SearchFooter } from '@/renderer/contacts/search/SearchFooter';
import { Keys } from '@/renderer/core/shortcuts';

/** The keys that work right now. */
export const OmnibarFooter = ({ isDetailOpen }: { isDetailOpen: boolean }) => (
  <SearchFooter
    hints={[
      { name: t(k.searchDialog_footer_shortcut_arrows), combination: [Keys.arrowUp, Keys.arrowDown] },
      { name: t(k.searchDialog_footer_shortcut_enter), combination: [Keys.enter] },
      isDetailOpen
        ? { name: t(k.global_button_back_label), combination: [Keys.arrowLeft, Keys.escape] }
        : { name: t(k.omnibar_shortcutHint_moreOptions), combination: [Keys.arrowRight] },
    ]}
  />
);
