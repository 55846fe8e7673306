/*
 * Runs the browser's check by hand on submit, since noValidate turns off the automatic one. Each
 * failing field then gets an invalid event, which React lets bubble up to the form.
 */
import type { ReactNode } from 'react';

type FormProps = {
  onSubmit: () => void;
  className?: string;
  children: ReactNode;
};

const isInvalid = (element: Element | null) =>
  element?.ariaInvalid === 'true' || (element as HTMLInputElement | null)?.validity?.valid === false;

/** Submits only what the browser's own check accepts; the fields show what it says. */
export function Form({ onSubmit, className, children }: FormProps) {
  return (
    <form
      noValidate
      className={className}
      onSubmit={(event) => {
        event.preventDefault();
        if (event.currentTarget.checkValidity()) onSubmit();
      }}
      onInvalid={({ target }) => {
        // The first failing field takes the focus; for the next ones the active element is already
        // invalid, so it stays there.
        if (!isInvalid(document.activeElement)) (target as HTMLElement).focus();
      }}
    >
      {children}
    </form>
  );
}
