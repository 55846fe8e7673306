/*
 * Checks a popover from outside, by roles and focus: it must hold the focus while open, return it
 * on closing, report each change and give way to dialogs. Both tests supply a trigger that takes
 * the reference and the properties, as the popover needs them to open and to find its place.
 */
import { act, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, test, vi } from 'vitest';
import { dialogEvents } from '@/renderer/store';
import { FloatingPopover } from './FloatingPopover';

test('a popover holds the focus and gives it back', async () => {
  const user = userEvent.setup();
  const onOpen = vi.fn();
  render(
    <FloatingPopover
      ariaLabel="News"
      onOpen={onOpen}
      renderTrigger={(ref, props) => (
        <button type="button" ref={ref} {...props}>
          Open
        </button>
      )}
      content={(close) => (
        <button type="button" onClick={close}>
          Close
        </button>
      )}
    />,
  );
  const trigger = screen.getByRole('button', { name: 'Open' });
  // One full round: opens, tabs, closes in the given way, and tells whether the trigger has the
  // focus again.
  const isFocusBackAfter = async (closeIt: () => Promise<void>) => {
    await user.click(trigger);
    const panel = screen.getByRole('dialog', { name: 'News' });
    const holdsFocus = () => expect(panel.contains(document.activeElement)).toBe(true);
    await vi.waitFor(holdsFocus);
    // The panel holds a single button, so without the trap a press of Tab would leave it.
    for (let press = 0; press < 3; press++) {
      await user.tab();
      await vi.waitFor(holdsFocus);
    }
    await closeIt();
    await vi.waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
    return document.activeElement === trigger;
  };

  expect(await isFocusBackAfter(() => user.click(screen.getByText('Close')))).toBe(true);
  expect(await isFocusBackAfter(() => user.keyboard('{Escape}'))).toBe(true);
  // Each of the two rounds gives one true and one false, so no change is reported twice.
  expect(onOpen.mock.calls.flat()).toEqual([true, false, true, false]);
});

test('a popover makes way for a dialog, but not for the question how a call sounded', async () => {
  render(
    <FloatingPopover
      ariaLabel="News"
      renderTrigger={(ref, props) => (
        <button type="button" ref={ref} {...props}>
          Open
        </button>
      )}
      content={<input />}
    />,
  );
  await userEvent.click(screen.getByRole('button', { name: 'Open' }));
  // A call rating leaves the popover open, while the settings dialog below closes it.
  act(() => void dialogEvents.emit('onOpen', { type: 'call-rating' }));
  expect(screen.queryByRole('dialog')).not.toBeNull();
  act(() => void dialogEvents.emit('onOpen', { type: 'settings' }));
  await vi.waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
});
