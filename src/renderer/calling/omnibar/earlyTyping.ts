import { dialogEvents, type RoutedDialogRequest } from '@/renderer/store';

let typedText = '';

/** Takes the keys that nobody but the coming text field shall have. */
function keepKey(event: KeyboardEvent) {
  const { key, target } = event;
  if (key === 'Escape' || document.querySelector('[data-omnibar] input')) return stopKeeping();
  // Another dialog that is still open has to be answered first.
  if (target instanceof Element && target.closest('[role="dialog"]')) return;
  const isCharacter = key.length === 1 && (event.getModifierState('AltGraph') || !isCommand(event));
  if (isCharacter) typedText += key;
  else if (key === 'Backspace') typedText = typedText.slice(0, -1);
  else if (key !== 'Enter') return;
  event.preventDefault();
  event.stopImmediatePropagation();
}
const isCommand = ({ ctrlKey, metaKey, altKey }: KeyboardEvent) => ctrlKey || metaKey || altKey;
const stopKeeping = () => window.removeEventListener('keydown', keepKey, true);

/** What was typed since the omnibar was asked for. From now on its text field has the keys. */
export function takeEarlyText(): string {
  stopKeeping();
  const text = typedText;
  typedText = '';
  return text;
}

/** People type on while the omnibar still opens, the first time even while its code is on the way. */
export function followEarlyTyping(): () => void {
  const onOpen = ({ type }: RoutedDialogRequest) => {
    takeEarlyText();
    if (type === 'omnibar') window.addEventListener('keydown', keepKey, true);
  };
  dialogEvents.on('onOpen', onOpen).on('onClose', takeEarlyText);
  return () => {
    takeEarlyText();
    dialogEvents.off('onOpen', onOpen).off('onClose', takeEarlyText);
  };
}
