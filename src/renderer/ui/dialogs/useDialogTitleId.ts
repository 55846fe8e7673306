import { createContext, use, useId } from 'react';

export const DialogTitleContext = createContext<string | undefined>(undefined);

/** The id that a dialog view puts on its title, so that the dialog is announced by it. */
export function useDialogTitleId() {
  const ownId = useId();
  return use(DialogTitleContext) ?? ownId;
}
