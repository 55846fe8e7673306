/*
 * Builds the HTML of a sign-in page where one person is picked from a list, and tells how to read
 * the two files that give the page its look. `renderLoginPage` groups the people by company and
 * turns each into a submit button, so a single click posts that person's `uid` to the given
 * action. Names, roles, companies and the action pass through `escapeHtml` before they enter the
 * markup.
 */
import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { toPortraitUrl } from '../demo/names';
import type { DemoPerson } from '../demo/people';
import { escapeHtml } from '../escapeHtml';
import { renderPage } from '../renderPage';

const FONT = '@fontsource-variable/hanken-grotesk/files/hanken-grotesk-latin-wght-normal.woff2';

/** The page looks like the app because it takes the same tokens and the same font. */
export const STYLE_FILES: Record<string, { type: string; read(): Buffer }> = {
  'tokens.css': {
    type: 'text/css',
    read: () => readFileSync(new URL('../../shared/tokens.css', import.meta.url)),
  },
  'font.woff2': {
    type: 'font/woff2',
    // Resolved as Node.js resolves packages, so the font is found wherever the package is
    // installed.
    read: () => readFileSync(createRequire(import.meta.url).resolve(FONT)),
  },
};

const STYLE = `
  h2 { font: var(--zel-font-small); margin: 16px 8px 4px;
    color: var(--zel-color-global-content-neutral-moderate); }
  button { width: 100%; display: flex; align-items: center; gap: 12px; padding: 8px; }
  img { flex: none; width: 40px; height: 40px; border-radius: 50%; }
  b { display: block; font: var(--zel-font-text-semibold); }
  small { font: var(--zel-font-small); color: var(--zel-color-global-content-neutral-moderate); }
`;

const renderPerson = ({ uid, firstName, lastName, role }: DemoPerson) => `
  <button name="uid" value="${escapeHtml(uid)}">
    <img src="${toPortraitUrl(firstName, lastName)}" alt="">
    <span><b>${escapeHtml(`${firstName} ${lastName}`)}</b><small>${escapeHtml(role)}</small></span>
  </button>`;

export function renderLoginPage(action: string, people: readonly DemoPerson[]): string {
  // A set keeps the order of first appearance: people of A, B and A again give the groups A and B,
  // with both people of A in the first.
  const companies = [...new Set(people.map(({ company }) => company))];
  const groups = companies.map(
    (company) =>
      `<h2>${escapeHtml(company)}</h2>${people
        .filter((each) => each.company === company)
        .map(renderPerson)
        .join('')}`,
  );
  return renderPage(
    'Sign in · Parlona',
    `<h1>Sign in to Parlona</h1>
    <p>This runs on your own machine. Choose who you want to be.</p>
    <form method="post" action="${escapeHtml(action)}">${groups.join('')}</form>`,
    STYLE,
  );
}
