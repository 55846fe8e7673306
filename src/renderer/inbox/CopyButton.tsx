/*
 * Shows a copy icon that turns into a check mark for a moment after a click; the copying itself is
 * left to the onCopy callback.
 */
import { type ComponentProps, useState } from 'react';
import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import { IconButton, SuccessCheckIcon, useTimeout } from '@/renderer/ui';

type CopyButtonProps = {
  onCopy: () => void;
  ariaLabel?: string;
  buttonSize?: ComponentProps<typeof IconButton>['buttonSize'];
};

const CHECK_MARK_MS = 1500;

/** Confirms a click with a check mark. */
export function CopyButton({
  onCopy,
  ariaLabel = t(k.global_button_copy_label),
  buttonSize = 'micro',
}: CopyButtonProps) {
  const [isCopied, setIsCopied] = useState(false);
  // The delay is 1500 while the mark shows and null otherwise. Another click meanwhile leaves the
  // state as it is, though onCopy runs again.
  useTimeout(() => setIsCopied(false), isCopied ? CHECK_MARK_MS : null);
  return (
    <IconButton
      icon={<SuccessCheckIcon icon={<Icons.Copy size={16} />} isSuccess={isCopied} size="small" />}
      ariaLabel={ariaLabel}
      buttonType="quiet"
      buttonSize={buttonSize}
      onClick={() => {
        setIsCopied(true);
        onCopy();
      }}
    />
  );
}
