import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { toPortraitUrl } from '../demo/names';
import type { DemoPerson } from '../demo/people';
import { escapeHtml } from '../escapeHtml';

const FONT = '@fontsource-variable/hanken-grotesk/files/hanken-grotesk-latin-wght-normal.woff2';

/** The page looks like the app because it takes the same tokens and the same font. */
export const STYLE_FILES: Record<string, { type: string; read(): Buffer }> = {
  'tokens.css': {
    type: 'text/css',
    read: () => readFileSync(new URL('../../shared/tokens.css', import.meta.url)),
  },
  'font.woff2': {
    type: 'font/woff2',
    read: () => readFileSync(createRequire(import.meta.url).resolve(FONT)),
  },
};

const STYLE = `
  @font-face { font-family: "Hanken Grotesk Variable"; src: url(/login/font.woff2); font-weight: 100 900; }
  body { margin: 0; min-height: 100vh; display: grid; place-items: center; padding: 24px; box-sizing: border-box;
    background: var(--zel-color-desktop-background-neutral-soft-default);
    color: var(--zel-color-global-content-neutral-intense); font: var(--zel-font-text); }
  main { width: min(400px, 100%); box-sizing: border-box; padding: 32px 24px 24px; border-radius: 12px;
    background: var(--zel-color-desktop-background-neutral-moderate-default); box-shadow: var(--zel-shadow-soft); }
  h1 { font: var(--zel-font-heading); margin: 0 8px 4px; }
  p { margin: 0 8px 24px; color: var(--zel-color-global-content-neutral-moderate); }
  h2 { font: var(--zel-font-small); margin: 16px 8px 4px;
    color: var(--zel-color-global-content-neutral-moderate); }
  button { all: unset; box-sizing: border-box; width: 100%; display: flex; align-items: center; gap: 12px;
    padding: 8px; border-radius: 8px; cursor: pointer; transition: background var(--zel-duration-short); }
  button:hover { background: var(--zel-color-global-background-neutral-minimal-hover); }
  button:active { background: var(--zel-color-global-background-neutral-minimal-active); }
  button:focus-visible { outline: var(--zel-focus-ring); }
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
  const companies = [...new Set(people.map(({ company }) => company))];
  const groups = companies.map(
    (company) =>
      `<h2>${escapeHtml(company)}</h2>${people
        .filter((each) => each.company === company)
        .map(renderPerson)
        .join('')}`,
  );
  return `<!doctype html>
<html lang="en">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<title>Sign in · Parlona</title>
<link rel="icon" href="data:,">
<link rel="stylesheet" href="/login/tokens.css">
<style>${STYLE}</style>
<main>
  <h1>Sign in to Parlona</h1>
  <p>This runs on your own machine. Choose who you want to be.</p>
  <form method="post" action="${escapeHtml(action)}">${groups.join('')}</form>
</main>
</html>`;
}
