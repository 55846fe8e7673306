import { useDialogState } from '@/renderer/store';
import { useShortcut } from '@/renderer/ui';
import type { DetailCallbacks } from './detail/buildOmnibarDetailActions';
import { isDialableText } from './search/composeResults';
import { trackOmnibarClosed } from './trackOmnibarClosed';

/** The combinations that mean something else while the omnibar is open; they work in its text field too. */
export function useOmnibarShortcuts(
  text: string,
  { onCreateContact, onAddToContact }: DetailCallbacks,
  closeDialog: () => void,
) {
  const isClosing = useDialogState().isAnimatingOut === 'omnibar';
  const inTextField = { enableOnFormTags: ['input'] as const };
  const number = isDialableText(text) ? text : undefined;

  useShortcut(
    'general.omnibar',
    (event) => {
      // The title bar would open it again.
      event.stopImmediatePropagation();
      trackOmnibarClosed('KEYBOARD_SHORTCUT');
      closeDialog();
    },
    { ...inTextField, enabled: !isClosing },
  );
  useShortcut('contact.create', () => onCreateContact(number), inTextField);
  useShortcut('contact.addNumber', () => number && onAddToContact(number), inTextField);
}
