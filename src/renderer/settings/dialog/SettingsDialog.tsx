import { useEffect, useLayoutEffect, useRef } from 'react';
import { useLocation, useNavigationType } from 'react-router';
import { k, t } from '@/i18n';
import { useDialogState } from '@/renderer/store';
import {
  CloseButton,
  DialogShell,
  type DialogViewProps,
  focusFirstFocusable,
  ScrollContainer,
  useDialogTitleId,
} from '@/renderer/ui';
import styles from './SettingsDialog.module.css';
import { SettingsRoutes } from './SettingsRoutes';
import { SettingsSidebar } from './SettingsSidebar';

const findCurrentEntry = () => document.querySelector<HTMLElement>('#settings-dialog nav [aria-current]');

export function SettingsDialog({ closeDialog }: DialogViewProps) {
  const { isAnimatingOut } = useDialogState();
  return (
    <DialogShell type="settings" animatingOut={isAnimatingOut === 'settings'} initialFocus={findCurrentEntry}>
      <Content closeDialog={closeDialog} />
    </DialogShell>
  );
}

function Content({ closeDialog }: DialogViewProps) {
  const titleId = useDialogTitleId();
  const { region, focusNextPage } = useFocusHandOver();
  return (
    <div id="settings-dialog" className={styles.dialog}>
      <h2 id={titleId} className="sr-only">
        {t(k.dialog_settings_ariaLabel)}
      </h2>
      <SettingsSidebar onEnter={focusNextPage} />
      <section
        ref={region}
        aria-labelledby={titleId}
        data-settings-dialog="settings"
        className={styles.region}
      >
        <ScrollContainer {...useScrollMemory()} gutter="right">
          <div className={styles.page}>
            <SettingsRoutes />
          </div>
        </ScrollContainer>
      </section>
      <div className={styles.close}>
        <CloseButton onClick={closeDialog} />
      </div>
    </div>
  );
}

/** Each page comes back where it was left, as long as the dialog stays open. */
function useScrollMemory() {
  const { pathname } = useLocation();
  const ref = useRef<HTMLDivElement>(null);
  const offsets = useRef(new Map<string, number>());
  useLayoutEffect(() => {
    if (ref.current) ref.current.scrollTop = offsets.current.get(pathname) ?? 0;
  }, [pathname]);
  return { ref, scrollHandler: () => void offsets.current.set(pathname, ref.current?.scrollTop ?? 0) };
}

/** As soon as a page is drawn it takes the focus: from the sidebar on Enter, else from the link that has gone with the page before. */
function useFocusHandOver() {
  const { key } = useLocation();
  const isRedirect = useNavigationType() === 'REPLACE';
  const region = useRef<HTMLElement>(null);
  const shownKey = useRef(key);
  const isEntering = useRef(false);
  useEffect(() => {
    if (shownKey.current === key) return;
    shownKey.current = key;
    const isFocusLost = !isRedirect && document.activeElement?.contains(region.current);
    if (isEntering.current || isFocusLost) focusFirstFocusable(region.current);
    isEntering.current = false;
  }, [key, isRedirect]);
  const focusNextPage = () => {
    isEntering.current = true;
  };
  return { region, focusNextPage };
}
