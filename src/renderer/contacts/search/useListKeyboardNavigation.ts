import { type KeyboardEvent, useState } from 'react';
import { findNavigationNode, type NavigationNode } from './navigationList';

type ListKeyboardOptions<T> = {
  list: NavigationNode<T> | null;
  /** Finds the selected entry again in a new list. Without it, or when it is gone, the first is selected. */
  isSameEntry?: (a: T, b: T) => boolean;
  onEnter: (node: NavigationNode<T>) => void;
  onArrowLeft?: () => void;
  /** Answers false to leave the key to the text field. */
  onArrowRight?: (node: NavigationNode<T>) => unknown;
  onEscape?: (event: KeyboardEvent) => void;
};

/** Moves a selection through a list while the focus stays in the text field above it. */
export function useListKeyboardNavigation<T>({
  list,
  isSameEntry,
  onEnter,
  onArrowLeft,
  onArrowRight,
  onEscape,
}: ListKeyboardOptions<T>) {
  const [selection, setSelection] = useState({ list, node: list });
  // During the render, so that no key can reach an entry of the list before.
  if (selection.list !== list) {
    const { node } = selection;
    const same = node && isSameEntry && findNavigationNode(list, (value) => isSameEntry(value, node.value));
    setSelection({ list, node: same || list });
  }
  const selectedNode = selection.node;

  const consume = (event: KeyboardEvent) => {
    event.preventDefault();
    event.stopPropagation();
  };
  const select = (node: NavigationNode<T> | null | undefined) => node && setSelection({ list, node });

  const handleKeyDown = (event: KeyboardEvent) => {
    switch (event.key) {
      case 'ArrowUp':
        select(selectedNode?.prev);
        return consume(event);
      case 'ArrowDown':
        select(selectedNode?.next);
        return consume(event);
      case 'ArrowLeft':
        if (!onArrowLeft) return;
        onArrowLeft();
        return consume(event);
      case 'ArrowRight':
        if (selectedNode && onArrowRight && onArrowRight(selectedNode) !== false) consume(event);
        return;
      case 'Enter':
        // The action may hand the focus back to a button, which the same key would then click.
        consume(event);
        // A held key may come from the button that opened the list, and one that ends a composition only writes.
        if (selectedNode && !event.repeat && !event.nativeEvent.isComposing) onEnter(selectedNode);
        return;
      case 'Escape':
        return onEscape?.(event);
    }
  };
  return { selectedNode, handleKeyDown };
}
