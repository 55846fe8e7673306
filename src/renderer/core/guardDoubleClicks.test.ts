/*
 * Plays a run of three quick clicks, one on the first button and two on the second, and reads from
 * the recorded click counts which of them arrived.
 */
import { fireEvent } from '@testing-library/react';
import { expect, test, vi } from 'vitest';

test('of quick clicks in one place, the second is lost where another button has come there, and the third counts', () => {
  document.body.innerHTML = '<button>Close the first</button><button>Close the second</button>';
  const [first, second] = document.querySelectorAll('button');
  const onClick = vi.fn();
  second!.addEventListener('click', ({ detail }) => onClick(detail));
  // `detail` is the click's number within the run, by which a second click is told from a first.
  for (const [index, button] of [first, second, second].entries()) {
    fireEvent.mouseDown(button!, { detail: index + 1 });
    fireEvent.click(button!, { detail: index + 1 });
  }
  expect(onClick.mock.calls).toEqual([[3]]);
});
