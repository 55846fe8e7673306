/*
 * Overrides single settings of the test run's own environment and parses the result. The settings
 * not overridden must be valid, or their names would join the expected error.
 */
import { expect, test } from 'vitest';
import { parseBuildSettings } from './buildSettings';

const environment = import.meta.env;

test('an address may begin at the page it is served from', () => {
  // The slash at the end is dropped, so that paths can be appended with their own.
  const { VITE_PARLONA_API_URL: own } = parseBuildSettings({ ...environment, VITE_PARLONA_API_URL: '/api/' });
  expect(own).toBe(`${location.origin}/api`);
});

test('no CRM, and no hosts of our own, are settings too', () => {
  const none = { VITE_FIREBASE_HOST: '', VITE_PUSHER_HOST: '', VITE_CRM_PROXY_ORIGIN: '' };
  expect(parseBuildSettings({ ...environment, ...none })).toMatchObject(none);
});

test('whoever builds the app is told every setting that is missing or malformed', () => {
  const broken = {
    VITE_PENDREL_BASE_URL: undefined,
    VITE_LOGIN_BASE_URL: 'login',
    VITE_APP_BASE_URL: 'app.example.com:8443',
    VITE_HAS_TAVIX_GATEWAY: '1',
    VITE_FARO_URL: 'faro.example.com',
  };
  // Names come in the order of the readers, not of `broken`; the flag fails because only `true`
  // and `false` are accepted.
  expect(() => parseBuildSettings({ ...environment, ...broken })).toThrow(
    'Env validation failed: VITE_HAS_TAVIX_GATEWAY, VITE_PENDREL_BASE_URL, VITE_LOGIN_BASE_URL, VITE_APP_BASE_URL, VITE_FARO_URL',
  );
});
