import type { KeyRecord } from '@/renderer/core/shortcuts';
import { ShortcutHint } from './ShortcutHint';

type ButtonKeyHintProps = { keyboardKey: KeyRecord; variant: 'onIntense' | 'secondary' };

/** The key that presses the button it stands in. It is no part of the button's name. */
export const ButtonKeyHint = ({ keyboardKey, variant }: ButtonKeyHintProps) => (
  <span aria-hidden>
    <ShortcutHint combination={[keyboardKey]} variant={variant} interactive={false} />
  </span>
);
