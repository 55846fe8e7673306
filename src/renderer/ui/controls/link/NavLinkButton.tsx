import type { MouseEventHandler, ReactNode } from 'react';
import { type To, useLocation, useResolvedPath } from 'react-router';
import { useGuardedNavigate } from '@/renderer/store';

type NavLinkButtonProps = {
  id: string;
  to: To;
  /** Hides an open slide-over on the way. */
  autoHideSlideOver?: boolean;
  onClick?: MouseEventHandler<HTMLButtonElement>;
  className?: (state: { isActive: boolean }) => string;
  children: ReactNode;
};

/** A button that navigates and knows whether it points at the current page. */
export function NavLinkButton({
  id,
  to,
  autoHideSlideOver,
  onClick,
  className,
  children,
}: NavLinkButtonProps) {
  const navigate = useGuardedNavigate();
  const { pathname } = useLocation();
  const isActive = useResolvedPath(to).pathname === pathname;
  return (
    <button
      type="button"
      id={id}
      className={className?.({ isActive })}
      {...(isActive && { [`data-navlink-${id}-isactive`]: true })}
      onClick={(event) => {
        navigate(to, autoHideSlideOver);
        onClick?.(event);
      }}
    >
      {children}
    </button>
  );
}
