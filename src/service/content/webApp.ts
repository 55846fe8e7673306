import { renderPage } from '../renderPage';

/** Stands where the app links to pages of the service's web site, which isn't part of this. */
export const WEB_APP_PAGE = renderPage(
  'Parlona',
  `<h1>A page of Parlona’s web site</h1>
  <p>Routing, booking and the like are done there. It isn’t part of what runs on this machine.</p>`,
);
