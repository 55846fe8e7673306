/*
 * Checks which clicks reach `onPress`: one on a link and one that ends a new text selection don't.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { Pressable } from './Pressable';

it('leaves a click on a link in it to the link', () => {
  const onPress = vi.fn();
  render(
    <Pressable onPress={onPress}>
      <p>See</p>
      <a href="#offer">
        <strong>the offer</strong>
      </a>
    </Pressable>,
  );
  // The click lands on an element inside the link, so the link must be found among its ancestors.
  fireEvent.click(screen.getByText('the offer'));
  expect(onPress).not.toHaveBeenCalled();
  fireEvent.click(screen.getByText('See'));
  expect(onPress).toHaveBeenCalledOnce();
});

it('lets its text be marked, and takes a click into marked text', () => {
  const onPress = vi.fn();
  render(<Pressable onPress={onPress}>Bring the lamp</Pressable>);
  const text = screen.getByText('Bring the lamp');
  fireEvent.mouseDown(text);
  getSelection()?.selectAllChildren(text);
  fireEvent.click(text);
  expect(onPress).not.toHaveBeenCalled();
  // This time the text is marked before the mouse goes down, so the selection hasn't changed by
  // the click.
  fireEvent.mouseDown(text);
  fireEvent.click(text);
  expect(onPress).toHaveBeenCalledOnce();
});
