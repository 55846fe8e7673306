import DOMPurify from 'dompurify';

const HEADINGS = ['h1', 'h2', 'h3', 'h4', 'h5', 'h6'];
const BLOCKS = ['p', 'div', 'br', 'hr', 'ul', 'ol', 'li', 'blockquote', 'pre', ...HEADINGS];
const MARKS = ['strong', 'b', 'em', 'i', 'u', 's', 'del', 'code', 'a'];

/** Keeps text formats and links, and nothing that runs, loads, takes input or carries a style. */
export function sanitizeHtml(html: string): string {
  const body = DOMPurify.sanitize(html, {
    ALLOWED_TAGS: [...BLOCKS, ...MARKS],
    ALLOWED_ATTR: ['href', 'start'],
    ADD_URI_SAFE_ATTR: ['start'],
    ALLOWED_URI_REGEXP: /^(?:https?|mailto):/i,
    ALLOW_ARIA_ATTR: false,
    ALLOW_DATA_ATTR: false,
    RETURN_DOM: true,
  }) as HTMLElement;
  // A link that replaced the page would end a running call.
  for (const link of body.querySelectorAll('a[href]')) {
    link.setAttribute('target', '_blank');
    link.setAttribute('rel', 'noopener noreferrer');
  }
  // A note stands below its section's headline, whatever rank its own headings claim.
  for (const heading of body.querySelectorAll(HEADINGS.join())) heading.setAttribute('aria-level', '4');
  return body.innerHTML;
}
