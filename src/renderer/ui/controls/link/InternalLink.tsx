import clsx from 'clsx';
import type { ComponentProps, ReactNode } from 'react';
import type { NavigateOptions, To } from 'react-router';
import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import { useGuardedNavigate } from '@/renderer/store';
import { Button } from '../button/Button';
import { ButtonSize, ButtonType } from '../button/buttonTypes';
import styles from './InternalLink.module.css';

type InternalLinkProps = Omit<ComponentProps<typeof Button>, 'children' | 'buttonType'> & {
  to: To;
  label: ReactNode;
  /** Makes the link a row of a list: the icon in front, the arrow at the far end. */
  icon?: ReactNode;
  autoHideSlideOver?: boolean | 'where-it-covers';
  options?: NavigateOptions;
};

/** A quiet button that leads to another place in the app. */
export function InternalLink({
  to,
  label,
  icon,
  autoHideSlideOver = false,
  options,
  buttonSize = ButtonSize.MICRO,
  className,
  onClick,
  ...button
}: InternalLinkProps) {
  const navigate = useGuardedNavigate();
  return (
    <Button
      {...button}
      buttonType={ButtonType.QUIET}
      buttonSize={buttonSize}
      aria-description={t(k.global_internalLink_ariaDescription)}
      className={clsx(icon ? styles.row : styles.link, className)}
      onClick={(event) => {
        onClick?.(event);
        const hidesSlideOver =
          autoHideSlideOver === 'where-it-covers'
            ? isSlideOverAbovePage(event.currentTarget)
            : autoHideSlideOver;
        navigate(to, hidesSlideOver, options);
      }}
    >
      {icon}
      <span className={styles.label}>{label}</span>
      <Icons.ArrowRight size={buttonSize === ButtonSize.SMALL ? 20 : 16} className={styles.arrow} />
    </Button>
  );
}

/** From this width on they stand side by side. The style sheets ask their container for the same. */
const SIDE_BY_SIDE_WIDTH = 1140;

function isSlideOverAbovePage(link: HTMLElement): boolean {
  const page = link.closest<HTMLElement>('[data-slide-over]')?.offsetParent;
  return !!page && page.clientWidth < SIDE_BY_SIDE_WIDTH;
}
