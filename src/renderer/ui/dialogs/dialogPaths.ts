import type { RoutedDialogRequest, RoutedDialogType } from '@/renderer/store';

/** The first `/dialogs/` of a path and everything behind it. */
const DIALOG_PATH_PATTERN = /\/dialogs\/.*/;

export const getDialogPathPart = (path: string): string | null => DIALOG_PATH_PATTERN.exec(path)?.[0] ?? null;

export const getDialogPathType = (path: string) => getDialogPathPart(path)?.split('/')[2];

export const removeDialogPathPart = (path: string) => path.replace(DIALOG_PATH_PATTERN, '');

export const buildDialogPath = (path: string, type: RoutedDialogType) =>
  `${removeDialogPathPart(path).replace(/\/$/, '')}/dialogs/${type}`;

/** Lets a page change its path while a dialog is open above it. */
export function withOpenDialogPath(currentPath: string, targetPath: string) {
  const dialogPart = getDialogPathPart(currentPath);
  return !dialogPart || targetPath.includes(dialogPart) ? targetPath : targetPath + dialogPart;
}

export function buildDialogRequestPath(path: string, { type, subPath, params }: RoutedDialogRequest) {
  const query = new URLSearchParams();
  for (const [name, value] of Object.entries(params ?? {})) {
    if (value) query.set(name, String(value));
  }
  return `${buildDialogPath(path, type)}${subPath ? `/${subPath}` : ''}?${query}`;
}
