/*
 * Checks the menu parts together, as a user works them: the blink of an animated entry, the guard
 * against a doubled Enter, and where menus and tooltips are mounted. A last test covers the text
 * that copying writes to the clipboard. Entries are found by role and name, so the translated
 * labels count too.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, test, vi } from 'vitest';
import { PlatformBridge } from '@/renderer/core/platform';
import { Tooltip } from '../tooltip/Tooltip';
import { copyToClipboard } from './copyToClipboard';
import { Menu } from './Menu';

const { Item } = Menu.List;

test('an animated entry runs once, leaves the row below alone and closes the menu when its blink ends', async () => {
  const user = userEvent.setup();
  const [copy, openRow] = [vi.fn(), vi.fn()];
  render(
    // biome-ignore lint/a11y/noStaticElementInteractions: stands for a clickable row
    // biome-ignore lint/a11y/useKeyWithClickEvents: see above
    <div onClick={openRow}>
      <Menu>
        <Menu.Trigger onClick={(event) => event.stopPropagation()}>…</Menu.Trigger>
        <Menu.List>
          <Item animate onClick={copy}>
            Copy
          </Item>
          <Item>Without action</Item>
        </Menu.List>
      </Menu>
    </div>,
  );
  // The name is the trigger's default label, which replaces its "…". The trigger's own handler
  // stops this click, so `openRow` can hear only what leaks out of the list.
  await user.click(screen.getByRole('button', { name: 'Context menu' }));
  const entry = await screen.findByRole('menuitem', { name: 'Copy' });
  expect(screen.getByRole('menuitem', { name: 'Without action' }).getAttribute('aria-disabled')).toBe('true');

  // The second click comes during the blink and must be dropped.
  await user.dblClick(entry);
  expect(copy).toHaveBeenCalledOnce();
  expect(openRow).not.toHaveBeenCalled();
  expect(screen.getByRole('status').textContent).toBe('Copied');

  // Fired by hand on the entry itself, as an event from a child would be ignored. It is this
  // event, not the click, that closes the menu.
  fireEvent.animationEnd(entry);
  await vi.waitFor(() => expect(screen.queryByRole('menu')).toBeNull());
});

test('a second Enter at once deletes nothing from the menu that the first has opened', async () => {
  const user = userEvent.setup();
  const remove = vi.fn();
  render(
    <Menu>
      <Menu.Trigger>…</Menu.Trigger>
      <Menu.List>
        <Item critical onClick={remove}>
          Delete
        </Item>
      </Menu.List>
    </Menu>,
  );
  // Gives all events the same time, so that no time seems to pass between the two presses.
  const atOnce = vi.spyOn(Event.prototype, 'timeStamp', 'get').mockReturnValue(0);
  await user.tab();
  await user.keyboard('{Enter}');
  const entry = await screen.findByRole('menuitem', { name: 'Delete' });
  // The second Enter must reach the entry; with the focus elsewhere the check below would prove
  // nothing.
  await vi.waitFor(() => expect(document.activeElement).toBe(entry));
  await user.keyboard('{Enter}');
  expect(remove).not.toHaveBeenCalled();

  // With real times again the same key works, so the entry was only held back for a moment.
  atOnce.mockRestore();
  await user.keyboard('{Enter}');
  expect(remove).toHaveBeenCalledOnce();
});

test.each([
  ['settings dialog', { id: 'settings-dialog' }],
  ['omnibar', { 'data-omnibar': 'true' }],
])('menus and tooltips open inside the %s', async (_name, attributes) => {
  // The faked clock also runs on by itself, so that waiting queries such as `findByRole` can
  // finish.
  vi.useFakeTimers({ shouldAdvanceTime: true });
  const user = userEvent.setup({ advanceTimers: vi.advanceTimersByTime });
  const view = (isShown: boolean) => (
    <div {...attributes} data-testid="surface">
      {isShown && (
        <Menu>
          <Tooltip content="Choose phone number" usePortal>
            <Menu.Trigger>…</Menu.Trigger>
          </Tooltip>
          <Menu.List>
            <Item onClick={() => {}}>Dial</Item>
          </Menu.List>
        </Menu>
      )}
    </div>
  );
  const { rerender } = render(view(false));
  rerender(view(true));
  const surface = screen.getByTestId('surface');
  const trigger = screen.getByRole('button', { name: 'Context menu' });

  await user.hover(trigger);
  // No tooltip after 400 ms, but one after 100 ms more, so the delay lies at about 400 to 500 ms.
  await act(() => vi.advanceTimersByTimeAsync(400));
  expect(screen.queryByText('Choose phone number')).toBeNull();
  await act(() => vi.advanceTimersByTimeAsync(100));
  expect(surface.contains(screen.getByText('Choose phone number'))).toBe(true);

  await user.click(trigger);
  expect(surface.contains(await screen.findByRole('menu'))).toBe(true);
  vi.useRealTimers();
});

test('a rich-text note is copied as plain text, one line for each item', async () => {
  const write = vi.spyOn(PlatformBridge, 'writeToClipboard').mockReturnValue();
  // 40 times 5 characters less the last space makes 199, long enough to show that the text is not
  // wrapped.
  const long = 'word '.repeat(40).trim();
  await copyToClipboard(`<p>${long}</p><ul><li>Moss green</li><li>Gate <b>4</b></li></ul>`, true);
  // Without `isHtml` the text must pass unchanged, even with a character that HTML reserves.
  await copyToClipboard('1 < 2');
  expect(write.mock.calls).toEqual([[`${long}\n - Moss green\n - Gate 4`], ['1 < 2']]);
});
