/*
 * Tries Form together with TextArea: a form with gaps shows an error at each, focuses the first
 * and does not call onSubmit.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import { useState } from 'react';
import { expect, test, vi } from 'vitest';
import { Form } from './Form';
import { TextArea } from './TextArea';

/**
 * Both fields share one text, so filling either completes the form.
 */
function Report({ onSubmit }: { onSubmit: () => void }) {
  const [text, setText] = useState('');
  return (
    <Form onSubmit={onSubmit}>
      <TextArea label="Text" required value={text} onChange={setText} />
      <TextArea label="More" required value={text} onChange={setText} />
      <button type="submit">Send</button>
    </Form>
  );
}

test('a form that is not complete leads to its first gap and is not sent', () => {
  const onSubmit = vi.fn();
  render(<Report onSubmit={onSubmit} />);
  const [text, more] = screen.getAllByRole('textbox');
  fireEvent.click(screen.getByText('Send'));
  expect(screen.getAllByRole('alert')).toHaveLength(2);
  expect(document.activeElement).toBe(text);
  expect(text!.ariaInvalid).toBe('true');

  fireEvent.change(more!, { target: { value: 'All of it' } });
  // Each field clears its own message when typed in, so the first still shows its old one although
  // its value is now valid.
  expect(screen.getAllByRole('alert')).toHaveLength(1);
  fireEvent.click(screen.getByText('Send'));
  // Once in total, which also proves that the first click sent nothing.
  expect(onSubmit).toHaveBeenCalledTimes(1);
});
