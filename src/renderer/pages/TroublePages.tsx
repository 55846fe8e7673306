import { getInterfaceLanguage, k, t } from '@/i18n';
import { PlatformBridge } from '@/renderer/core/platform';
import { Button, ButtonType } from '@/renderer/ui';
import { PageFrame } from './PageFrame';

/**
 * The keys must match what getInterfaceLanguage() returns, since the pages index the table with it
 * directly. A language without an entry would give undefined, and reading its first text would
 * throw.
 */
const TEXTS = {
  EN: {
    crashTitle: 'Parlona has run into a problem',
    crashText: 'Restart the app to take and make calls again. The logs help our support to find the cause.',
    restart: 'Restart',
    openInBrowser: 'Open in browser',
    offlineTitle: 'Parlona can’t be reached',
    offlineText: 'Check your Internet connection. The app starts by itself as soon as this address answers:',
  },
  DE: {
    crashTitle: 'In parlona ist ein Problem aufgetreten',
    crashText:
      'Starte die App neu, um wieder zu telefonieren. Die Logs helfen unserem Support, die Ursache zu finden.',
    restart: 'Neu starten',
    openInBrowser: 'Im Browser öffnen',
    offlineTitle: 'parlona ist nicht erreichbar',
    offlineText:
      'Überprüfe deine Internetverbindung. Die App startet von selbst, sobald diese Adresse antwortet:',
  },
};

/** `address` is the front end's. */
type TroublePageProps = { address: string };

/**
 * Has the focus at once, so Enter restarts the app. Without a desktop bridge, or one without
 * restartApp, the click does nothing.
 */
const RestartButton = ({ label }: { label: string }) => (
  <Button autoFocus buttonType={ButtonType.PRIMARY} onClick={() => globalThis.desktopBridge?.restartApp?.()}>
    {label}
  </Button>
);

export function CrashPage({ address }: TroublePageProps) {
  const texts = TEXTS[getInterfaceLanguage()];
  const actions = (
    <>
      <Button onClick={PlatformBridge.exportLog}>{t(k.appMenu_contextButton_exportLog)}</Button>
      <Button onClick={() => PlatformBridge.openInBrowser(address)}>{texts.openInBrowser}</Button>
      <RestartButton label={texts.restart} />
    </>
  );
  return (
    <PageFrame title={texts.crashTitle} actions={actions}>
      <p>{texts.crashText}</p>
    </PageFrame>
  );
}

export function OfflinePage({ address }: TroublePageProps) {
  const texts = TEXTS[getInterfaceLanguage()];
  // "Try again" is a full restart of the app, not a new request from this page.
  const actions = (
    <>
      <Button onClick={() => PlatformBridge.drawnMenu?.run('quit')}>
        {t(k.appMenu_contextButton_quit, PlatformBridge.productName())}
      </Button>
      <RestartButton label={t(k.global_button_tryAgain_label)} />
    </>
  );
  return (
    <PageFrame title={texts.offlineTitle} actions={actions}>
      <p>{texts.offlineText}</p>
      <p>{address}</p>
    </PageFrame>
  );
}
