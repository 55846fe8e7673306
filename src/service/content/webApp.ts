/** Stands where the app links to pages of the service's web site, which isn't part of this. */
export const WEB_APP_PAGE = `<!doctype html>
<html lang="en">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<title>Parlona</title>
<link rel="icon" href="data:,">
<link rel="stylesheet" href="/login/tokens.css">
<style>
  body { margin: 30vh auto 0; max-width: 400px; padding: 24px; font: var(--zel-font-text); text-align: center;
    background: var(--zel-color-desktop-background-neutral-soft-default);
    color: var(--zel-color-global-content-neutral-intense); }
  h1 { font: var(--zel-font-heading); }
</style>
<h1>A page of Parlona’s web site</h1>
<p>Routing, booking and the like are done there. It isn’t part of what runs on this machine.</p>
</html>`;
