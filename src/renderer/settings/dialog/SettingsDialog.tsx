import { type FocusEvent, useEffect, useLayoutEffect, useRef } from 'react';
import { useLocation } from 'react-router';
import { k, t } from '@/i18n';
import { useDialogState } from '@/renderer/store';
import {
  CloseButton,
  DialogShell,
  type DialogViewProps,
  focusFirstFocusable,
  getDialogPathPart,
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
  const { region, focusNextPage, rememberPlace } = useEntering();
  return (
    <div id="settings-dialog" className={styles.dialog}>
      <h2 id={titleId} className="sr-only">
        {t(k.dialog_settings_ariaLabel)}
      </h2>
      <SettingsSidebar onEnter={focusNextPage} />
      <section
        ref={region}
        tabIndex={-1}
        aria-labelledby={titleId}
        data-settings-dialog="settings"
        onFocus={rememberPlace}
        className={styles.region}
      >
        <ScrollContainer {...useScrollMemory()} gutter="right" className={styles.scroller}>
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

const listControls = (area: Element | null) => [
  ...(area?.querySelectorAll<HTMLElement>('a, button, input, [tabindex]') ?? []),
];

/** The path of the settings page alone: below the dialog an accepted call leads to another screen. */
const useSettingsPagePath = () => getDialogPathPart(useLocation().pathname);

/** Each page comes back where it was left, as long as the dialog stays open. */
function useScrollMemory() {
  const path = useSettingsPagePath();
  const ref = useRef<HTMLDivElement>(null);
  const offsets = useRef(new Map<string | null, number>());
  useLayoutEffect(() => {
    if (ref.current) ref.current.scrollTop = offsets.current.get(path) ?? 0;
  }, [path]);
  return { ref, scrollHandler: () => void offsets.current.set(path, ref.current?.scrollTop ?? 0) };
}

/**
 * As soon as a page is drawn it takes the focus: from the sidebar on Enter, else from the link that has gone with the page before.
 * Back from one of its own pages, it is on the entry that has led there.
 */
function useEntering() {
  const { key } = useLocation();
  const path = useSettingsPagePath();
  const region = useRef<HTMLElement>(null);
  const shown = useRef({ key, path });
  const isEntering = useRef(false);
  const places = useRef(new Map<string | null, number>());
  useEffect(() => {
    const before = shown.current;
    if (before.key === key) return;
    shown.current = { key, path };
    const isFocusLost = before.path !== path && document.activeElement?.contains(region.current);
    const isBack = isFocusLost && before.path?.startsWith(`${path}/`);
    if (isBack) listControls(region.current)[places.current.get(path) ?? -1]?.focus({ preventScroll: true });
    const hasFocus = isBack && region.current?.contains(document.activeElement);
    if (isEntering.current || (isFocusLost && !hasFocus))
      focusFirstFocusable(region.current, { preventScroll: !isEntering.current });
    isEntering.current = false;
  }, [key, path]);
  const focusNextPage = () => {
    isEntering.current = true;
  };
  const rememberPlace = ({ target }: FocusEvent<HTMLElement>) => {
    places.current.set(path, listControls(region.current).indexOf(target));
  };
  return { region, focusNextPage, rememberPlace };
}
