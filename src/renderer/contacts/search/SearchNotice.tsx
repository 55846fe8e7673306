import { useState } from 'react';
import { k, t } from '@/i18n';
import { Button, ButtonSize, useDebouncedEffect } from '@/renderer/ui';
import styles from './SearchNotice.module.css';

const HINT_DELAY_MS = 500;
const HINT_LENGTH = 3;

type SearchNoticeProps = {
  textLength: number;
  /** Why the search failed, in words for the user. */
  errorText?: string;
  onReload?: () => void;
  /** Given once it is certain that there is nothing. */
  onClearSearch?: () => void;
};

/** Stands where the results would be. */
export function SearchNotice({ textLength, errorText, onReload, onClearSearch }: SearchNoticeProps) {
  if (errorText) {
    return (
      <Notice headline={t(k.global_notification_errorSomethingWentWrong)} text={errorText} role="alert">
        {onReload && (
          <Button buttonSize={ButtonSize.SMALL} onClick={onReload}>
            {t(k.appMenu_contextButton_reload)}
          </Button>
        )}
      </Notice>
    );
  }
  if (textLength > 0 && textLength < HINT_LENGTH) return <LengthHint textLength={textLength} />;
  if (!onClearSearch) return null;
  return (
    <Notice headline={t(k.omnibar_result_empty_headline)} text={t(k.omnibar_result_empty_description)}>
      <Button buttonSize={ButtonSize.SMALL} onClick={onClearSearch}>
        {t(k.omnibar_result_empty_button_label)}
      </Button>
    </Notice>
  );
}

type NoticeProps = { headline: string; text: string; role?: 'alert'; children?: React.ReactNode };

const Notice = ({ headline, text, role, children }: NoticeProps) => (
  <div className={styles.notice} role={role ?? 'status'}>
    <p className={styles.headline}>{headline}</p>
    <p className={styles.text}>{text}</p>
    {children}
  </div>
);

/** Keeps its place from the start, but doesn't interrupt somebody who goes on typing. */
function LengthHint({ textLength }: { textLength: number }) {
  const [isShown, setIsShown] = useState(false);
  // Each further character starts the wait again.
  useDebouncedEffect(() => setIsShown(true), [textLength], HINT_DELAY_MS);
  return (
    <p className={styles.hint} data-hidden={!isShown || undefined} aria-hidden={!isShown}>
      {t(k.omnibar_minCharacters_description)}
    </p>
  );
}
