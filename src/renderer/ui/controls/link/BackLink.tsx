/*
 * Leads back to a given address through a NavLinkButton with an icon and a text. The default id is
 * fixed, so a second one on the same page needs its own.
 */
import type { MouseEventHandler } from 'react';
import type { To } from 'react-router';
import { Icons } from '@/renderer/assets/icons';
import styles from './BackLink.module.css';
import { NavLinkButton } from './NavLinkButton';

type BackLinkProps = {
  to: To;
  text: string;
  onClick?: MouseEventHandler<HTMLButtonElement>;
  id?: string;
};

export function BackLink({ to, text, onClick, id = 'settings-back-button' }: BackLinkProps) {
  return (
    <NavLinkButton id={id} to={to} autoHideSlideOver={false} onClick={onClick} className={() => styles.link!}>
      <Icons.NavigateBack />
      {text}
    </NavLinkButton>
  );
}
