/*
 * Tests the field controls as a user meets them, finding them by role and name and working them
 * with mouse and keyboard. Small owners hold the state where a control has to see its value
 * change; the last test keeps the state fixed on purpose.
 */
import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { expect, test, vi } from 'vitest';
import { Checkbox } from '../checkbox/Checkbox';
import { SearchInput } from './SearchInput';
import { Switch } from './Switch';
import { TextInput } from './TextInput';

/**
 * Starts with text, so that the first Escape has something to clear.
 */
function Search() {
  const [text, setText] = useState('Voss');
  return <SearchInput ariaLabel="Search" value={text} onChange={setText} handleClear={() => setText('')} />;
}

function Name() {
  const [text, setText] = useState('');
  return <TextInput label="Name" required value={text} onChange={setText} />;
}

test('Escape empties a search field first and only then reaches the dialog around it', async () => {
  const user = userEvent.setup();
  const closeDialog = vi.fn();
  // The dialog listens for any key, so its count shows whether a key press got past the field.
  render(
    <div role="dialog" onKeyDown={closeDialog}>
      <Search />
    </div>,
  );
  const field = screen.getByRole<HTMLInputElement>('textbox', { name: 'Search' });
  await user.type(field, '{Escape}');
  // Field empty and no call yet: the first Escape was kept inside.
  expect([field.value, closeDialog.mock.calls.length]).toEqual(['', 0]);
  await user.keyboard('{Escape}');
  expect(closeDialog).toHaveBeenCalledOnce();

  // The clear button is only rendered while there is text, so some has to be typed again.
  await user.type(field, 'Tal');
  closeDialog.mockClear();
  await user.click(screen.getByRole('button', { name: 'Clear' }));
  // The click put the focus on the button; the field must have it back afterwards.
  expect([field.value, document.activeElement]).toEqual(['', field]);
});

test('a required field says what the browser misses, until the text changes', async () => {
  const user = userEvent.setup();
  const submit = vi.fn((event) => event.preventDefault());
  render(
    <form onSubmit={submit}>
      <Name />
      <button type="submit">Save</button>
    </form>,
  );
  const field = screen.getByRole<HTMLInputElement>('textbox', { name: 'Name' });
  await user.click(screen.getByRole('button', { name: 'Save' }));
  const error = screen.getByRole('alert');
  // Compared with the browser's own message, as its wording depends on the environment.
  expect(error.textContent).toBe(field.validationMessage);
  expect(field.getAttribute('aria-describedby')).toBe(error.id);
  await user.type(field, 'V');
  // One letter is enough: each change clears the message, without a new check.
  expect(screen.queryByRole('alert')).toBeNull();
  await user.click(screen.getByRole('button', { name: 'Save' }));
  // The count covers both clicks, so the first one, with the field empty, was stopped before
  // submit.
  expect(submit).toHaveBeenCalledOnce();
});

type ChoiceProps = { checked: boolean; change: (checked: boolean) => void; disabled?: boolean };
const texts = { label: 'Do not disturb', subline: 'On all devices' };
/**
 * Brings both controls to the same props, since one calls its callback onCheckedChange and the
 * other onChange. That way one test covers the two.
 */
const choices = {
  checkbox: ({ change, ...props }: ChoiceProps) => (
    <Checkbox {...texts} {...props} onCheckedChange={change} />
  ),
  switch: ({ change, ...props }: ChoiceProps) => <Switch {...texts} {...props} onChange={change} />,
};

test.each(['checkbox', 'switch'] as const)(
  'the label of a %s toggles it, and the owner decides its state',
  async (role) => {
    const user = userEvent.setup();
    const Choice = choices[role];
    const change = vi.fn();
    const { rerender } = render(<Choice checked={false} change={change} />);
    await user.click(screen.getByText('Do not disturb'));
    // The click on the label has moved the focus to the control, so the space key toggles it.
    await user.keyboard(' ');
    // Both calls say true because the owner never passes the new state back: each toggle starts
    // from false again.
    expect(change.mock.calls).toEqual([[true], [true]]);
    const control = screen.getByRole(role, { name: 'Do not disturb' });
    expect(control.getAttribute('aria-checked')).toBe('false');
    // Follows the id to its element, which proves that the control and LabelledControl build the
    // same one.
    const description = document.getElementById(control.getAttribute('aria-describedby')!);
    expect(description?.textContent).toBe('On all devices');

    change.mockClear();
    rerender(<Choice checked={false} change={change} disabled />);
    // Clicks the control itself this time; being disabled, it must not report anything.
    await user.click(control);
    expect(change).not.toHaveBeenCalled();
  },
);
