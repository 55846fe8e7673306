/*
 * Lays out an avatar beside or above a title, with an optional subtitle and status note. The
 * title's plain text does double duty: it gives the avatar its name, and it is what the context
 * menu copies. The direction also picks the form of the note: a popover in the title line, or
 * inline below the text.
 */
import clsx from 'clsx';
import type { ReactNode } from 'react';
import { k, t } from '@/i18n';
import { CopyContextMenu } from '../menu/CopyContextMenu';
import { copyToClipboard } from '../menu/copyToClipboard';
import { StatusNoteInline, StatusNotePopover } from '../presence/StatusNote';
import { Avatar, type AvatarProps } from './Avatar';
import type { AvatarType } from './avatarTypes';
import styles from './ProfileBlock.module.css';

/** The name of an avatar whose component knows only a title. */
function avatarNameForType(type: AvatarType | undefined, text: string | undefined): string {
  // Only a contact is named after its title. A number titled "0221 4710284" gets the text for an
  // unknown contact, so no initials are made from digits.
  if (type === 'contact' && text) return text;
  return t(type === 'anonymous' ? k.global_description_anonymous : k.global_text_contactUnknown);
}

type ProfileBlockProps = {
  title: ReactNode;
  /** The title's plain text, when the title is an element. */
  avatarTitle?: string;
  subTitle?: ReactNode;
  /**
   * The name is left out because ProfileBlock works it out from the title.
   */
  avatar?: Omit<AvatarProps, 'name'>;
  size?: 'large' | 'medium' | 'default';
  direction?: 'horizontal' | 'vertical';
  statusNote?: string | null;
};

export function ProfileBlock({
  title,
  avatarTitle,
  subTitle,
  avatar,
  size = 'default',
  direction = 'horizontal',
  statusNote,
}: ProfileBlockProps) {
  // Undefined when the title is an element and no avatarTitle is given.
  const plainTitle = typeof title === 'string' ? title : avatarTitle;
  // Without plain text, the copy is the anonymous or unknown contact text that the avatar type
  // calls for.
  const copyTitle = () => copyToClipboard(plainTitle ?? avatarNameForType(avatar?.type, undefined));
  return (
    <div className={clsx(styles.block, styles[direction], styles[size])}>
      {avatar && <Avatar {...avatar} name={avatarNameForType(avatar.type, plainTitle)} />}
      <div className={styles.text}>
        <CopyContextMenu copyOnClick={copyTitle} className={styles.titleLine}>
          <span className={styles.title}>{title}</span>
          {direction === 'horizontal' && <StatusNotePopover statusNote={statusNote} />}
        </CopyContextMenu>
        {subTitle && <div className={styles.subTitle}>{subTitle}</div>}
      </div>
      {direction === 'vertical' && <StatusNoteInline statusNote={statusNote} />}
    </div>
  );
}
