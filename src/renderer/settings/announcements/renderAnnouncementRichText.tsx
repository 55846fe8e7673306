/*
 * Turns the node tree of an announcement into React elements by calling itself for the children
 * and wrapping the result. Texts and rules end the recursion; the document, links and the types in
 * the table get an element around their content. No HTML string is involved, so React escapes the
 * text.
 */
import clsx from 'clsx';
import { createElement, Fragment, type ReactNode } from 'react';
import type { RichTextNode } from '@/renderer/core/announcements';
import { ExternalTextLink, LinkStyle } from '@/renderer/ui';
import styles from './renderAnnouncementRichText.module.css';

const ELEMENTS: Record<string, string> = {
  paragraph: 'p',
  'heading-1': 'h1',
  'heading-2': 'h2',
  'heading-3': 'h3',
  'heading-4': 'h4',
  'heading-5': 'h5',
  'heading-6': 'h6',
  'ordered-list': 'ol',
  'unordered-list': 'ul',
  'list-item': 'li',
  blockquote: 'blockquote',
};

/** Of an element that it doesn't know it still shows the text. */
export function renderAnnouncementRichText(node: RichTextNode): ReactNode {
  if (node.nodeType === 'text') return renderText(node);
  if (node.nodeType === 'hr') return <hr />;
  const content = node.content.map((child, index) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: the nodes have no ids, and a text never changes.
    <Fragment key={index}>{renderAnnouncementRichText(child)}</Fragment>
  ));
  if (node.nodeType === 'document') return <div className={styles.document}>{content}</div>;
  // A link without an address falls through to the last line and leaves its plain text.
  if (node.nodeType === 'hyperlink' && node.data.uri) {
    return (
      <ExternalTextLink to={node.data.uri} linkStyle={LinkStyle.INLINE} className={styles.link}>
        {content}
      </ExternalTextLink>
    );
  }
  // An unlisted type becomes a Fragment: its children appear without an element around them.
  return createElement(ELEMENTS[node.nodeType] ?? Fragment, null, content);
}

function renderText({ value, marks }: RichTextNode) {
  if (marks.length === 0) return value;
  // Marks add up to one element with several classes; clsx drops a mark that has no style.
  const className = clsx(marks.map(({ type }) => styles[type]));
  return marks.some(({ type }) => type === 'code') ? (
    <code className={className}>{value}</code>
  ) : (
    <span className={className}>{value}</span>
  );
}
