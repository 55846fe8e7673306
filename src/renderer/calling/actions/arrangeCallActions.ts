import type { CallActionId } from '@/renderer/telephony/vocabulary';

export type ArrangedAction = CallActionId | { id: 'more'; menuItems: CallActionId[] };

const MORE_MENU_THRESHOLD = 7;
const MORE_MENU_ACTIONS: readonly CallActionId[] = ['switchParticipant', 'dialpad', 'recording'];
const BUTTONS_BEFORE_MORE = 2;

/** Many actions share the grid by moving the rarer ones into a menu. */
export function arrangeCallActions(allowedActions: readonly CallActionId[]): ArrangedAction[] {
  if (allowedActions.length < MORE_MENU_THRESHOLD) return [...allowedActions];
  const isMoved = (id: CallActionId) => MORE_MENU_ACTIONS.includes(id);
  const buttons = allowedActions.filter((id) => !isMoved(id));
  return [
    ...buttons.slice(0, BUTTONS_BEFORE_MORE),
    { id: 'more', menuItems: allowedActions.filter(isMoved) },
    ...buttons.slice(BUTTONS_BEFORE_MORE),
  ];
}

/** The last button stands alone in the middle; the others flow from row to row. */
export function callActionGridPosition(
  index: number,
  count: number,
): { column: number; row: number } | undefined {
  return index === count - 1 ? { column: 2, row: count >= 6 ? 3 : 2 } : undefined;
}
