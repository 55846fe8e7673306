/*
 * Checks both ways of dialling with CallSplitButton, the main half and the list, by the order of
 * the numbers passed to the handler.
 */
import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, test, vi } from 'vitest';
import { createPhoneNumberEntry } from '@/renderer/core/numbers/phoneNumbers';
import { type CurrentUser, CurrentUserContext } from '@/renderer/store';
import { CallSplitButton } from './CallSplitButton';

const work = createPhoneNumberEntry('+492214710284', 'DE', 'WORK');
const mobile = createPhoneNumberEntry('+491713920017', 'DE', 'MOBILE');

test('a double click dials the default number once; the list dials any of them, the default one too', async () => {
  const user = userEvent.setup();
  const dial = vi.fn();
  render(
    <CurrentUserContext value={{ getPhoneNumberRegion: () => 'DE' } as CurrentUser}>
      <CallSplitButton phoneNumbers={[work, mobile]} defaultPhoneNumber={work} onClick={dial} />
    </CurrentUserContext>,
  );
  // Two clicks arrive, but the main half must let only the first through.
  await user.dblClick(screen.getByRole('button', { name: 'Dial' }));
  // Work is the default and thus already checked in the list; picking it must dial all the same.
  for (const name of ['Mobile: 0171 3920017', 'Work: 0221 4710284']) {
    await user.click(screen.getByRole('button', { name: 'Open context menu' }));
    await user.click(await screen.findByRole('menuitemradio', { name }));
  }
  // One call from the double click, then one for each pick.
  expect(dial.mock.calls.map(([number]) => number)).toEqual([work.e164, mobile.e164, work.e164]);
});
