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
  fireEvent.click(screen.getByText('the offer'));
  expect(onPress).not.toHaveBeenCalled();
  fireEvent.click(screen.getByText('See'));
  expect(onPress).toHaveBeenCalledOnce();
});
