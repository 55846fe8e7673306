/*
 * Tests Avatar and ProfileBlock through what they render. The cases cover the change from a failed
 * picture to initials and back, how initials are taken from different spellings of a name, and
 * what the context menu of a profile copies.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, test, vi } from 'vitest';
import { PlatformBridge } from '@/renderer/core/platform';
import { Avatar } from './Avatar';
import { ProfileBlock } from './ProfileBlock';

test('a picture that fails gives way to the initials until there is a new address', () => {
  const { container, rerender } = render(<Avatar type="contact" name="Zoë Pi" src="/a.png" />);
  // Looks the image up at the moment of the call, since it leaves the page once it has failed.
  const failPicture = () => fireEvent.error(container.querySelector('img')!);
  failPicture();
  expect(container.textContent).toBe('ZP');
  rerender(<Avatar type="contact" name="Zoë Pi" src="/b.png" />);
  expect(container.querySelector('img')?.getAttribute('src')).toBe('/b.png');
  // This address has failed before, yet it is tried again because another one came in between.
  rerender(<Avatar type="contact" name="Zoë Pi" src="/a.png" />);
  expect(container.querySelector('img')?.getAttribute('src')).toBe('/a.png');
});

test.each([
  ['Alpha Gamma Delta', 'AD'],
  ['Delta, Alpha', 'DA'],
  ['Ida Élan', 'IÉ'],
  ['Bo Cy ', 'BC'],
  ['', 'U'],
])('the initials of "%s" are %s', (name, initials) => {
  // The empty name shows U, the first letter of the text for an unknown contact.
  expect(render(<Avatar type="contact" name={name} />).container.textContent).toBe(initials);
});

test.each([
  ['its title', { title: '0221 4710284', avatar: { type: 'number' } }, '0221 4710284'],
  ['the text of a marked title', { title: <mark>Voss</mark>, avatarTitle: 'Voss & Tal' }, 'Voss & Tal'],
] as const)('a right-click on a profile copies %s', async (_name, props, copied) => {
  // The stub keeps the test away from the real clipboard and records the text.
  const write = vi.spyOn(PlatformBridge, 'writeToClipboard').mockReturnValue();
  render(<ProfileBlock {...props} />);
  fireEvent.contextMenu(screen.getByText(/0221|Voss/));
  await userEvent.click(await screen.findByRole('menuitem', { name: 'Copy' }));
  expect(write).toHaveBeenCalledWith(copied);
});
