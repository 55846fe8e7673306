import { useLocation } from 'react-router';
import { useDialogState } from '@/renderer/store';
import { DialogShell, type DialogViewProps } from '@/renderer/ui';
import { Omnibar } from './Omnibar';
import { trackOmnibarClosed } from './trackOmnibarClosed';

/** Searches people and numbers, and calls them. */
export function OmnibarDialog({ closeDialog }: DialogViewProps) {
  const { isAnimatingOut } = useDialogState();
  const { search } = useLocation();
  return (
    <DialogShell
      type="omnibar"
      animatingOut={isAnimatingOut === 'omnibar'}
      onClose={(reason) => trackOmnibarClosed(reason === 'escape' ? 'ESCAPE_SHORTCUT' : 'BACKGROUND')}
    >
      {/* Opened again for something else, it starts anew. */}
      <Omnibar key={search} closeDialog={closeDialog} />
    </DialogShell>
  );
}
