/*
 * Runs the caller's copy action on a click and shows a check mark for 1500 ms. One flag drives the
 * icon, the timer and the text for screen readers.
 */
import { useState } from 'react';
import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import { useTimeout } from '../../hooks/useTimeout';
import { SuccessCheckIcon } from '../display/SuccessCheckIcon';
import { ButtonSize, ButtonType } from './buttonTypes';
import { IconButton } from './IconButton';

type CopyButtonProps = { onCopy: () => void; ariaLabel?: string; buttonSize?: ButtonSize };

const CHECK_MARK_MS = 1500;

/** Confirms a click with a check mark. */
export function CopyButton({
  onCopy,
  ariaLabel = t(k.global_button_copy_label),
  buttonSize = ButtonSize.MICRO,
}: CopyButtonProps) {
  const [isCopied, setIsCopied] = useState(false);
  // The delay is a number only while the check mark shows; with null there is nothing to time.
  useTimeout(() => setIsCopied(false), isCopied ? CHECK_MARK_MS : null);
  // The status element is there from the start, empty, because screen readers announce changes
  // within a live region they already know.
  return (
    <>
      <IconButton
        icon={<SuccessCheckIcon icon={<Icons.Copy size={16} />} isSuccess={isCopied} size="small" />}
        ariaLabel={ariaLabel}
        buttonType={ButtonType.QUIET}
        buttonSize={buttonSize}
        onClick={() => {
          setIsCopied(true);
          onCopy();
        }}
      />
      <span className="sr-only" role="status">
        {isCopied && t(k.global_button_copy_done)}
      </span>
    </>
  );
}
