export { escapeHtml } from './escapeHtml';
export { htmlToText } from './htmlToText';
export { sanitizeHtml } from './sanitizeHtml';
