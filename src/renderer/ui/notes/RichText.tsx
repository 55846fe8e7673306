import clsx from 'clsx';
import { type Ref, useMemo } from 'react';
import { sanitizeHtml } from '@/renderer/core/html';
import styles from './RichText.module.css';

type RichTextProps = { html: string; className?: string; ref?: Ref<HTMLDivElement> };

/** Shows HTML from anywhere, sanitised and styled like the note editor's text. */
export function RichText({ html, className, ref }: RichTextProps) {
  const markup = useMemo(() => ({ __html: keepEmptyLines(sanitizeHtml(html)) }), [html]);
  // biome-ignore lint/security/noDangerouslySetInnerHtml: sanitised above
  return <div ref={ref} className={clsx(styles.text, className)} dangerouslySetInnerHTML={markup} />;
}

/** Empty paragraphs keep their height inside the text and take none at its end. */
const keepEmptyLines = (html: string) =>
  html.replace(/(<p><\/p>)+$/, '').replaceAll('<p></p>', '<p><br></p>');
