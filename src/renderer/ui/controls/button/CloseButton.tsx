/*
 * Wraps IconButton with a cross, a translated label and the quiet look, so callers supply only the
 * click handler and, if need be, a size.
 */
import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import { ButtonSize, ButtonType } from './buttonTypes';
import { IconButton } from './IconButton';

type Props = { onClick: () => void; buttonSize?: ButtonSize };

/** The cross in the corner of whatever can be closed. */
export const CloseButton = ({ onClick, buttonSize = ButtonSize.MICRO }: Props) => (
  <IconButton
    icon={<Icons.Close size={16} />}
    ariaLabel={t(k.global_button_close_alt)}
    buttonType={ButtonType.QUIET}
    buttonSize={buttonSize}
    onClick={onClick}
  />
);
