/*
 * Compares the exact output of the three ways a note's HTML is handled: cleaned for display,
 * escaped from plain text and turned into text for copying. Cleaning and escaping run on the DOM
 * of the test environment, so the results are what a parser makes of them.
 */
import { describe, expect, it } from 'vitest';
import { escapeHtml } from './escapeHtml';
import { htmlToText } from './htmlToText';
import { sanitizeHtml } from './sanitizeHtml';

describe('sanitizeHtml', () => {
  it('keeps what the editor writes', () => {
    // Has to come back letter for letter, or a note would change just by being shown. `start`
    // keeps a list counting from 3.
    const html =
      '<p><strong>a</strong><em>b</em><u>c</u><s>d</s><br></p><ol start="3"><li><p>e</p></li></ol>';
    expect(sanitizeHtml(html)).toBe(html);
  });

  // A script or style goes with its content, while a form leaves its text. A link with a refused
  // address stays as a bare `a`, and without `href` it gets no `target` either.
  it.each([
    ['a script', '<p>a<script>alert(1)</script></p>', '<p>a</p>'],
    ['a handler', '<p onclick="alert(1)">a</p>', '<p>a</p>'],
    ['a script address', '<a href="javascript:alert(1)">a</a>', '<a>a</a>'],
    ['a link into the app', '<a href="#/logout">a</a>', '<a>a</a>'],
    ['a remote image', '<p>a<img src="https://example.com/a.png"></p>', '<p>a</p>'],
    ['styles', '<style>p{}</style><p style="position:fixed" class="sr-only" id="root">a</p>', '<p>a</p>'],
    ['a form', '<form action="https://example.com"><input name="password">a</form>', 'a'],
  ])('removes %s', (_, html, expected) => expect(sanitizeHtml(html)).toBe(expected));

  // The tag keeps its rank; only the level is replaced, whatever the note claimed.
  it('keeps a heading, below the headlines of the page', () => {
    expect(sanitizeHtml('<h1 aria-level="1">Order</h1>')).toBe('<h1 aria-level="4">Order</h1>');
  });

  // The note's own `target` is dropped before the new one is set.
  it('opens links outside the app', () => {
    expect(sanitizeHtml('<a href="https://example.com" target="_top">a</a>')).toBe(
      '<a href="https://example.com" target="_blank" rel="noopener noreferrer">a</a>',
    );
  });
});

it('shows escaped text as it was written', () => {
  // The `&amp;` at the end proves that ampersands are escaped too, or it would come back as a bare
  // `&`.
  const text = `<b>Tom & "Jerry's"</b> &amp;`;
  const element = document.createElement('div');
  // Once in a quoted attribute and once in an element, where different characters would break out.
  element.innerHTML = `<p title="${escapeHtml(text)}">${escapeHtml(text)}</p>`;
  expect([element.textContent, element.querySelector('p')?.title]).toEqual([text, text]);
});

// An empty paragraph is what makes a blank line, and a link whose text is its address appears
// once.
it.each([
  ['<h1>Order</h1><p>a</p><p></p><p>b</p>', 'Order\na\n\nb'],
  ['<p>a</p><ul><li><p>b</p></li><li><p>c</p></li></ul><ol><li><p>d</p></li></ol>', 'a\n - b\n - c\n 1. d'],
  ['<a href="https://a.example">https://a.example</a>', 'https://a.example'],
])('copies the lines of a note as they are seen: %s', async (html, text) => {
  expect(await htmlToText(html)).toBe(text);
});
