import type { ServerResponse } from 'node:http';
import { createSpeechLikeWave } from '../audio/createSpeechLikeWave';
import type { BackEnd } from '../backEnd';
import { sendJson } from '../http';
import { drawPortrait } from './drawPortrait';
import { drawPicture, listEntries } from './entries';
import { WEB_APP_PAGE } from './webApp';

const RECORDING_SECONDS = 48;

function send(response: ServerResponse, type: string, content: string | Buffer) {
  response.writeHead(200, { 'content-type': type, 'cache-control': 'max-age=3600' }).end(content);
  return true;
}

/** The editors' news, and the pictures and recordings that documents point to. */
export const createContent = (): BackEnd => ({
  handle(request, response, { pathname, searchParams }) {
    if (/^\/content\/spaces\/[^/]+\/environments\/[^/]+\/entries$/.test(pathname)) {
      return sendJson(response, listEntries(searchParams, request.headers.host ?? ''));
    }
    if (/^\/web-app(\/|$)/.test(pathname)) return send(response, 'text/html; charset=utf-8', WEB_APP_PAGE);
    const [, portrait] = /^\/content\/portraits\/([\w-]+)\.svg$/.exec(decodeURIComponent(pathname)) ?? [];
    if (portrait) return send(response, 'image/svg+xml', drawPortrait(portrait));
    const [, key, theme] = /^\/content\/pictures\/([\w-]+)-(light|dark)\.svg$/.exec(pathname) ?? [];
    const picture = key && theme && drawPicture(key, theme);
    if (picture) return send(response, 'image/svg+xml', picture);
    if (!/^\/content\/recordings\/[^/]+\/[^/]+\.wav$/.test(pathname)) return false;
    return send(response, 'audio/wav', createSpeechLikeWave(RECORDING_SECONDS));
  },
});
