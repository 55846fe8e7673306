/*
 * Plays DevTools events into `guardClosing` and compares its answers to the `beforeunload`
 * questions: true lets the page go, false stands for closing the window. Each row lists keys of
 * `EVENTS` in the order of their emission. The session gets a function that records the answers in
 * place of a browser.
 */
import type { EventEmitter } from 'node:events';
import { setImmediate as settle } from 'node:timers/promises';
import { expect, test } from 'vitest';
import { DevToolsSession } from './DevToolsPipe';
import { guardClosing } from './guardClosing';

/**
 * One address for all events, so `started` after `requested` counts as the same navigation and
 * announces nothing new. A second `started` finds no requested address left and announces a
 * reload.
 */
const top = { frameId: 'top', url: 'https://app.test/' };
const EVENTS: Record<string, [method: string, params: object]> = {
  requested: ['Page.frameRequestedNavigation', { ...top, disposition: 'currentTab' }],
  started: ['Page.frameStartedNavigating', { ...top, navigationType: 'reload' }],
  back: ['Page.frameStartedNavigating', { ...top, navigationType: 'historySameDocument' }],
  frame: ['Page.frameStartedNavigating', { ...top, frameId: 'inner', navigationType: 'differentDocument' }],
  route: ['Page.navigatedWithinDocument', top],
  stopped: ['Page.frameStoppedLoading', top],
  shown: ['Page.frameNavigated', { frame: { id: 'top' } }],
  question: ['Page.javascriptDialogOpening', { type: 'beforeunload' }],
};

// The orders are as Chromium tells them.
test.each([
  ['closing', 'question', [false]],
  ['a reload, then closing', 'started question shown question', [true, false]],
  ['a reload while the route changes', 'started route question', [true]],
  ['a reload while the last load ends', 'started stopped question', [true]],
  ['closing while a reload waits for its server', 'started question question', [true, false]],
  ['closing after a link that went outside', 'requested question started stopped question', [true, false]],
  ['a reload after a link that went outside', 'requested question started started question', [true, true]],
  ['closing after a reload that was not asked about', 'started shown question', [false]],
  ['closing after a step back and a frame', 'back route frame question', [false]],
])('lets the page go, but not its window: %s', async (_, events, expected) => {
  const answers: boolean[] = [];
  let closeRequests = 0;
  const session = new DevToolsSession(async (method, params) => {
    if (method === 'Page.handleJavaScriptDialog') answers.push((params as { accept: boolean }).accept);
  });
  // With `isLoading` false, the events alone decide; true would accept every question.
  guardClosing(session, 'top', { isLoading: () => false, onCloseRequested: () => closeRequests++ });
  for (const name of events.split(' ')) (session as EventEmitter).emit(...EVENTS[name]!);
  // A close request follows only after the answer has been sent, so pending promises have to run
  // before the count.
  await settle();
  expect(answers).toEqual(expected);
  // One request for each refusal: `[true, false]` expects 1.
  expect(closeRequests).toBe(expected.filter((accept) => !accept).length);
});
