/*
 * Draws the top of a slide-over: an optional back button, the headlines, optional actions and a
 * close button. Closing dispatches hideSlideover to the store unless the caller passes its own
 * onClose, which must then see to the closing itself.
 */
import type { ReactNode } from 'react';
import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import { hideSlideover, useAppDispatch } from '@/renderer/store';
import { ButtonSize, ButtonType } from '../controls/button/buttonTypes';
import { CloseButton } from '../controls/button/CloseButton';
import { IconButton } from '../controls/button/IconButton';
import styles from './SlideOverHeader.module.css';
import { SLIDE_OVER_TITLE_ID } from './slideOverTitle';

type SlideOverHeaderProps = {
  /**
   * Ends up in the heading with the shared title id, by which other elements can refer to it. An
   * id must be unique in the page, so two of these headers should not be shown at once.
   */
  headline: ReactNode;
  /** Shown above the headline. */
  subHeadline?: ReactNode;
  /** Shown below the whole header. */
  subHeader?: ReactNode;
  actions?: ReactNode;
  /**
   * Without it there is no back button at all.
   */
  onBackClick?: () => void;
  /** Runs in place of closing the slide-over. */
  onClose?: () => void;
};

export function SlideOverHeader({
  headline,
  subHeadline,
  subHeader,
  actions,
  onBackClick,
  onClose,
}: SlideOverHeaderProps) {
  const dispatch = useAppDispatch();
  return (
    <>
      <header className={styles.header}>
        {onBackClick && (
          <IconButton
            buttonType={ButtonType.QUIET}
            buttonSize={ButtonSize.MICRO}
            icon={<Icons.NavigateBack size={16} />}
            ariaLabel={t(k.global_button_goBack_alt)}
            onClick={onBackClick}
          />
        )}
        <div className={styles.headlines}>
          <h2 id={SLIDE_OVER_TITLE_ID} className={styles.headline}>
            {headline}
          </h2>
          {subHeadline && <h3 className={styles.subHeadline}>{subHeadline}</h3>}
        </div>
        {actions && <div className={styles.actions}>{actions}</div>}
        <CloseButton onClick={onClose ?? (() => dispatch(hideSlideover()))} />
      </header>
      {subHeader && <div className={styles.subHeader}>{subHeader}</div>}
    </>
  );
}
