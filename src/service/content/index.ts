/*
 * Serves the news entries, the drawn portraits and pictures, and one page for all addresses below
 * /web-app/. The file routes take the file name apart with a pattern and pass the result to send,
 * which turns a missing name or picture into a 404.
 */
import { z } from 'zod';
import type { BackEnd } from '../backEnd';
import { Refusal } from '../http';
import { openRoute, sendFile } from '../router';
import { drawPortrait } from './drawPortrait';
import { drawPicture, listEntries } from './entries';
import { WEB_APP_PAGE } from './webApp';

function send(type: string, content: string | undefined) {
  // Takes undefined on purpose, so that a route can chain its checks with && and leave the refusal
  // to this line.
  if (!content) throw new Refusal(404, { message: 'No such file' });
  return sendFile(type, content, { 'cache-control': 'max-age=3600' });
}

/** The editors' news, and the pictures and recordings that documents point to. */
export const createContent = (): BackEnd => ({
  routes: [
    openRoute(
      'GET /content/spaces/:space/environments/:environment/entries',
      { query: z.object({ content_type: z.string(), locale: z.string().optional() }) },
      ({ query, request }) => listEntries(query, request.headers.host ?? ''),
    ),
    openRoute('GET /content/portraits/:file', ({ params }) => {
      const [, name] = /^([\w-]+)\.svg$/.exec(params.file) ?? [];
      return send('image/svg+xml', name && drawPortrait(name));
    }),
    openRoute('GET /content/pictures/:file', ({ params }) => {
      // The first group is greedy, so only the last part counts as the theme: "a-dark-light.svg"
      // gives the key "a-dark" and the theme "light".
      const [, key, theme] = /^([\w-]+)-(light|dark)\.svg$/.exec(params.file) ?? [];
      return send('image/svg+xml', key && theme && drawPicture(key, theme));
    }),
    openRoute('GET /web-app/*', () => send('text/html; charset=utf-8', WEB_APP_PAGE)),
  ],
});
