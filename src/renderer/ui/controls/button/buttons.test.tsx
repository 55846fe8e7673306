/*
 * Checks that a loading or disabled button can take the focus and yet does nothing. A Button and
 * an IconButton, both of type submit, stand in a form within a clickable element, so a click that
 * leaks out in any way is counted.
 */
import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, test, vi } from 'vitest';
import { Button } from './Button';
import { IconButton } from './IconButton';

test.each([
  ['loading', { loading: true }, 'Loading Send now…'],
  ['disabled', { disabled: true }, 'Send now'],
])('a %s button keeps the focus and swallows clicks, Enter and submits', async (_state, props, name) => {
  const user = userEvent.setup();
  const [onClick, onSubmit, onOuterClick] = [vi.fn(), vi.fn((event) => event.preventDefault()), vi.fn()];
  render(
    // biome-ignore lint/a11y/noStaticElementInteractions: stands for a clickable row around the form
    // biome-ignore lint/a11y/useKeyWithClickEvents: see above
    <div onClick={onOuterClick}>
      <form onSubmit={onSubmit}>
        <Button type="submit" onClick={onClick} {...props}>
          <b>Send</b>
          now
        </Button>
        <IconButton ariaLabel="Send" icon={null} type="submit" onClick={onClick} {...props} />
      </form>
    </div>,
  );
  const button = screen.getByRole('button', { name });
  // A natively disabled button would be skipped here.
  await user.tab();
  expect(document.activeElement).toBe(button);
  // Enter and the space bar both press a focused button.
  await user.keyboard('{Enter} ');
  await user.click(button);
  // Finds the IconButton alone: "Send" and "Loading Send…" match, but "Send now" and "Loading Send
  // now…" do not.
  await user.click(screen.getByRole('button', { name: /Send(…|$)/ }));
  expect(button.getAttribute('aria-disabled')).toBe('true');
  expect([onClick, onSubmit, onOuterClick].map(({ mock }) => mock.calls.length)).toEqual([0, 0, 0]);
});
