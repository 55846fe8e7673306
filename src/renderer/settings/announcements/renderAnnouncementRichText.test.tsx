/*
 * Renders one small document through renderAnnouncementRichText and checks the resulting elements.
 * Two helpers build the nodes, so the test reads like the document's outline.
 */
import { render, screen } from '@testing-library/react';
import { expect, test } from 'vitest';
import type { RichTextNode } from '@/renderer/core/announcements';
import { renderAnnouncementRichText } from './renderAnnouncementRichText';

/**
 * Fills in the fields that a node must have but that the test doesn't care about.
 */
const node = (nodeType: string, ...content: RichTextNode[]): RichTextNode => ({
  nodeType,
  value: '',
  marks: [],
  data: {},
  content,
});
/**
 * The spread has to come first, so that value and marks replace the empty ones.
 */
const text = (value: string, ...marks: string[]): RichTextNode => ({
  ...node('text'),
  value,
  marks: marks.map((type) => ({ type })),
});

test('the text of an announcement keeps its structure, its marks and its links', () => {
  const link = { ...node('hyperlink', text('the help')), data: { uri: 'https://help.example/notes' } };
  render(
    renderAnnouncementRichText(
      node(
        'document',
        node('heading-1', text('Notes')),
        node(
          'unordered-list',
          node('list-item', node('paragraph', text('Press '), text('N', 'code', 'bold'))),
        ),
        node('paragraph', text('More in '), link),
        node('table', node('table-row', node('table-cell', node('paragraph', text('Not lost'))))),
      ),
    ),
  );
  expect(screen.getByRole('heading', { level: 1 }).textContent).toBe('Notes');
  expect(screen.getByRole('listitem').textContent).toBe('Press N');
  // The letter has two marks, and code decides the element whichever others there are.
  expect(screen.getByText('N').tagName).toBe('CODE');
  expect(screen.getByRole('link', { name: 'the help' }).outerHTML).toMatch(
    /href="https:\/\/help.example\/notes" target="_blank" rel="noreferrer"/,
  );
  // Table nodes have no entry in the element table, so this checks that their text survives.
  expect(screen.getByText('Not lost')).toBeDefined();
});
