/*
 * Builds and searches the doubly linked list behind keyboard navigation. Result groups are
 * flattened into one run of fields, so moving on from the last field of a group leads to the first
 * of the next. A list is represented by its first node, and an empty one by null.
 */
import type { ResultField, ResultGroup } from './searchResults';

/** One entry of the list that the arrow keys walk through. */
export type NavigationNode<T> = { value: T; next: NavigationNode<T> | null; prev: NavigationNode<T> | null };

export function buildNavigationList<T>(values: readonly T[]): NavigationNode<T> | null {
  const nodes = values.map((value): NavigationNode<T> => ({ value, next: null, prev: null }));
  for (const [index, node] of nodes.entries()) {
    // At either end the index finds nothing, which gives null: the list doesn't wrap around.
    node.prev = nodes[index - 1] ?? null;
    node.next = nodes[index + 1] ?? null;
  }
  return nodes[0] ?? null;
}

/**
 * Changes the given list in place and returns its head; for an empty list that is the new node.
 */
export function appendNavigationNode<T>(list: NavigationNode<T> | null, value: T): NavigationNode<T> {
  let last = list;
  while (last?.next) last = last.next;
  const node: NavigationNode<T> = { value, next: null, prev: last };
  if (last) last.next = node;
  return list ?? node;
}

export const navigationListFromGroups = (
  groups: readonly ResultGroup[],
): NavigationNode<ResultField> | null => buildNavigationList(groups.flatMap(({ fields }) => fields));

export function findNavigationNode<T>(
  list: NavigationNode<T> | null,
  isWanted: (value: T) => boolean,
): NavigationNode<T> | null {
  // Looks forwards only, so nodes before the given one are not found.
  let node = list;
  while (node && !isWanted(node.value)) node = node.next;
  return node;
}
