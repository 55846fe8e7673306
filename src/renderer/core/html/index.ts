export { escapeHtml } from './escapeHtml';
export { htmlToText } from './htmlToText';
export { isHtmlEmpty } from './isHtmlEmpty';
export { sanitizeHtml } from './sanitizeHtml';
