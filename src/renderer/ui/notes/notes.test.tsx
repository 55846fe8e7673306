/*
 * Tests the editor hook and its view together, with the real editor library. A small component
 * hands the hook's result out through a module variable, through which the tests type, flush and
 * read the HTML, while saves are observed on a mock. Each test opens a note first, which waits for
 * the library on real timers and only then switches to fake ones, so that the save delay can be
 * stepped through exactly.
 */
import { act, render, screen, waitFor } from '@testing-library/react';
import { afterEach, describe, expect, it, vi } from 'vitest';
import { NoteEditor } from './NoteEditor';
import { useNoteEditor } from './useNoteEditor';

type Options = Parameters<typeof useNoteEditor>[0];

/**
 * Set anew on each render, so read it afresh after an `act` instead of keeping a copy.
 */
let note: ReturnType<typeof useNoteEditor>;

function Note(options: Options) {
  note = useNoteEditor(options);
  return <NoteEditor editor={note.editor} />;
}

/**
 * `update` starts from the options the note was opened with, not from those of an earlier update.
 */
async function openNote(overrides: Partial<Options> = {}) {
  const onSave = vi.fn();
  const options = { id: 'first', content: '<p>a</p>', editable: true, onSave, ...overrides };
  const { rerender, unmount } = render(<Note {...options} />);
  // The text box appears only once the dynamically imported library has created the editor, hence
  // the long timeout.
  await waitFor(() => screen.getByRole('textbox'), { timeout: 20_000 });
  vi.useFakeTimers();
  return { onSave, unmount, update: (next: Partial<Options>) => rerender(<Note {...options} {...next} />) };
}

/**
 * Inserts before the closing token of the last block: `<p>a</p>` has size 3, so the text goes to
 * position 2, right after the "a".
 */
const type = (text: string) =>
  act(() => void note.editor?.commands.insertContentAt(note.editor.state.doc.content.size - 1, text));
const wait = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));

afterEach(() => vi.useRealTimers());

describe('the note editor', () => {
  it('saves once, half a second after the last letter, and never what nobody touched', async () => {
    const { onSave } = await openNote();
    await wait(1000);
    // The letters come at 0, 100 and 200 ms and the loop ends at 300, so 399 ms more is 499 after
    // the last letter, one short of the delay.
    for (const letter of 'bcd') {
      type(letter);
      await wait(100);
    }
    await wait(399);
    expect([onSave.mock.calls, note.hasUnsavedText]).toEqual([[], true]);
    await wait(1);
    expect([onSave.mock.calls, note.hasUnsavedText]).toEqual([[['<p>abcd</p>']], false]);
  });

  it('saves the last letters when it goes away', async () => {
    const { onSave, unmount } = await openNote();
    type('b');
    // The expectation follows without waiting, since closing must call `onSave` before the unmount
    // returns.
    unmount();
    expect(onSave.mock.calls).toEqual([['<p>ab</p>']]);
  });

  it('saves the last letters to their own note when another takes its place', async () => {
    const { onSave, update } = await openNote();
    const saveSecond = vi.fn();
    type('b');
    update({ id: 'second', content: '<p>x</p>', onSave: saveSecond });
    await wait(1000);
    expect([onSave.mock.calls, saveSecond.mock.calls]).toEqual([[['<p>ab</p>']], []]);
    expect(screen.getByRole('textbox').textContent).toBe('x');
  });

  it('keeps text whose save was refused, and tries again at the next flush', async () => {
    const { onSave, update } = await openNote();
    // Only the first save fails. The text stays unsaved, so the colleague's content is not taken
    // over and the second flush sends the same HTML again.
    onSave.mockRejectedValueOnce(new Error('refused'));
    type('b');
    expect(await act(note.flush)).toBe(false);
    update({ content: '<p>from a colleague</p>' });
    expect(await act(note.flush)).toBe(true);
    expect(onSave.mock.calls).toEqual([['<p>ab</p>'], ['<p>ab</p>']]);
  });

  it('follows the stored text under a resting caret, but not in the middle of writing', async () => {
    const { update } = await openNote();
    act(() => screen.getByRole('textbox').focus());
    update({ content: '<p>theirs</p>' });
    type('!');
    // Lets the save finish. After that the note is no longer dirty, and only the typing since the
    // last focus keeps the late echo out.
    await wait(1000);
    update({ content: '<p>a late echo</p>' });
    expect(note.editor?.getHTML()).toBe('<p>theirs!</p>');
  });

  it.each([true, false])('is left with Escape (editable: %s)', async (editable) => {
    await openNote({ editable });
    const box = screen.getByRole('textbox');
    act(() => box.focus());
    // No ancestor here has a tab index of -1 to take the focus, so it falls back to the body.
    act(() => void box.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true })));
    expect(document.activeElement).toBe(document.body);
  });

  it.each([false, true])(
    'lets Tab pass through a list without changing it (backwards: %s)',
    async (shiftKey) => {
      await openNote({ content: '<ul><li><p>a</p></li><li><p>b</p></li></ul>' });
      const box = screen.getByRole('textbox');
      const before = note.editor?.getHTML();
      act(() => void note.editor?.commands.focus('end'));
      const tab = new KeyboardEvent('keydown', { key: 'Tab', shiftKey, bubbles: true, cancelable: true });
      act(() => void box.dispatchEvent(tab));
      // The editor must leave the list as it is, and the event must stay unprevented for the
      // browser to move the focus.
      expect([note.editor?.getHTML(), tab.defaultPrevented]).toEqual([before, false]);
    },
  );

  it('gives a stored link no class and no way into the app', async () => {
    const content =
      '<p><a href="#/logout">a</a><a href="https://example.com" class="x" target="_top">b</a></p>';
    // Checks both ways in: the content at creation and the later replacement are sanitised
    // separately.
    const { update } = await openNote({ content });
    expect(note.editor?.getHTML()).not.toMatch(/logout|class|_top/);
    update({ content: `${content}<p>c</p>` });
    expect(note.editor?.getHTML()).not.toMatch(/logout|class|_top/);
  });

  it('follows the stored text while nothing is being typed, without saving it', async () => {
    const { onSave, update } = await openNote();
    // Headings are switched off in the editor's schema, so the text arrives as a plain paragraph.
    update({ content: '<h1>from a colleague</h1>' });
    await wait(1000);
    expect([note.editor?.getHTML(), onSave.mock.calls]).toEqual(['<p>from a colleague</p>', []]);
  });
});
