/*
 * Builds the HTML of the question page and of the two pages that can follow it. In the body
 * markup, party, email and access go through escapeHtml and the integration name through
 * encodeURIComponent; renderPage puts the rest of the page around it.
 */
import { escapeHtml } from '../escapeHtml';
import { renderPage } from '../renderPage';

/**
 * The selectors go by the button's value, so "allow" here has to match the one in renderQuestion.
 */
const BUTTONS = `
  form { display: flex; justify-content: end; gap: 8px; margin-inline: 8px; }
  button { padding: 8px 16px; font: var(--zel-font-text-semibold); }
  button[value="allow"] { background: var(--zel-color-global-background-primary-intense-default);
    color: var(--zel-color-global-content-primary-on-intense); }
  button[value="allow"]:hover { background: var(--zel-color-global-background-primary-intense-hover); }
`;

/**
 * The form has no action, so it posts to the address it was loaded from, which carries the secret.
 * The pressed button arrives as answer=allow or answer=deny, the two values that the route
 * accepts.
 */
export const renderQuestion = (party: string, email: string, access: string) =>
  renderPage(
    party,
    `<h1>Connect Parlona to ${escapeHtml(party)}?</h1>
    <p>Parlona would like to ${escapeHtml(access)} as ${escapeHtml(email)}.</p>
    <p>This page stands in for the one of ${escapeHtml(party)}. Nothing leaves your machine.</p>
    <form method="post">
      <button name="answer" value="deny">Deny</button>
      <button name="answer" value="allow">Allow</button>
    </form>`,
    BUTTONS,
  );

export function renderSuccess(integrationName: string) {
  const link = `parlona:integrationConnected/${encodeURIComponent(integrationName)}`;
  return renderPage(
    'Connected',
    `<h1>Connected</h1>
    <p>You can close this page and go back to Parlona, or <a href="${link}">open the desktop app</a>.</p>`,
  );
}

export const FAILURE_PAGE = renderPage(
  'Not connected',
  `<h1>Not connected</h1>
  <p>Access was denied, or the request is no longer open. You can close this page and try again in Parlona.</p>`,
);
