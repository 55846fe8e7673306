/*
 * Renders an anchor that opens in a new window, with a hidden hint that describes it to screen
 * readers. isSafeAddress decides first: if it refuses the address, the children are returned bare,
 * without styles, attributes or hint.
 */
import clsx from 'clsx';
import { type ComponentPropsWithoutRef, useId } from 'react';
import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import { isSafeAddress } from '@/renderer/core/platform';
import styles from './ExternalTextLink.module.css';

export const LinkSize = { MEDIUM: 'medium', LARGE: 'large' } as const;
/**
 * Shares its name with the object and is the union of its values, so LinkSize.LARGE and 'large'
 * both fit.
 */
export type LinkSize = (typeof LinkSize)[keyof typeof LinkSize];

export const LinkStyle = { STANDALONE: 'standalone', INLINE: 'inline' } as const;
export type LinkStyle = (typeof LinkStyle)[keyof typeof LinkStyle];

type ExternalTextLinkProps = Omit<ComponentPropsWithoutRef<'a'>, 'href'> & {
  to: string;
  size?: LinkSize;
  linkStyle?: LinkStyle;
  dataTestId?: string;
};

/** Addresses come from CRMs and the content service: with one of an unsafe scheme only the text is shown. */
export function ExternalTextLink({
  to,
  size = LinkSize.MEDIUM,
  linkStyle = LinkStyle.STANDALONE,
  className,
  dataTestId,
  children,
  ...attributes
}: ExternalTextLinkProps) {
  // Has to stay above the early return: React needs the same hooks on every render, even when a
  // new address changes the outcome of the check.
  const hintId = useId();
  if (!isSafeAddress(to)) return children;
  return (
    <>
      <a
        href={to}
        target="_blank"
        rel="noreferrer"
        className={clsx(styles[linkStyle], styles[size], className)}
        data-link={dataTestId}
        aria-describedby={hintId}
        {...attributes}
      >
        {children}
        {linkStyle === LinkStyle.STANDALONE && (
          <Icons.ExternalLink size={size === LinkSize.LARGE ? 20 : 16} />
        )}
      </a>
      <span id={hintId} className="sr-only">
        {t(k.global_externalLink_ariaDescription)}
      </span>
    </>
  );
}
