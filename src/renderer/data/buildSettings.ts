/** Absent in the local service, which shares this folder. */
const pageLocation = (globalThis as { location?: Pick<URL, 'href' | 'origin' | 'hostname'> }).location;

// Plain functions: the relay worker reads the settings too, and every start would wait there for a schema library.

function text(value: unknown): string {
  if (typeof value !== 'string' || !value) throw new TypeError('must be a text');
  return value;
}
const textOr = (fallback: string) => (value: unknown) => (value === undefined ? fallback : text(value));
const optional = (read: (value: unknown) => string) => (value: unknown) => (value ? read(value) : '');

/** An address may be given relative to the page's origin; then one build runs on any host and port. */
function address(value: unknown): string {
  const given = text(value);
  // A host without its scheme would pass as an address of an unknown one.
  if (!/^(\/|https?:\/\/)/.test(given)) throw new TypeError('must begin with https:// or /');
  return new URL(given, pageLocation?.origin ?? 'http://localhost').href.replace(/\/$/, '');
}

function flag(value: unknown): boolean {
  if (value !== 'true' && value !== 'false') throw new TypeError('must be true or false');
  return value === 'true';
}

/** `.env.demo` tells what each is for. */
const READERS = {
  VITE_PARLONA_API_URL: address,
  VITE_TAVIX_API_BASE_URL: address,
  VITE_HAS_TAVIX_GATEWAY: flag,
  VITE_PENDREL_BASE_URL: address,
  VITE_AGENT_API_BASE_URL: address,
  VITE_OAUTH_RESULT_BASE_URL: address,
  VITE_PRESENCE_CONNECTOR_BASE_URL: address,
  VITE_LOGIN_BASE_URL: address,
  VITE_APP_BASE_URL: address,
  VITE_WORKSPACE_BASE_URL: address,
  VITE_SITE_BASE_URL: address,
  VITE_HELPDESK_BASE_URL: address,
  VITE_CHROME_EXTENSION_URL: address,
  VITE_EDGE_EXTENSION_URL: address,
  VITE_FIREFOX_EXTENSION_URL: address,
  VITE_CONTENT_BASE_URL: address,
  VITE_CONTENT_SPACE_ID: text,
  VITE_CONTENT_ACCESS_TOKEN: text,
  VITE_CRM_PROXY_ORIGIN: optional(address),
  VITE_PUSHER_APP_KEY: text,
  VITE_PUSH_TO_WEB_APP_KEY: text,
  VITE_PUSHER_HOST: optional(address),
  VITE_FIREBASE_API_KEY: text,
  VITE_FIREBASE_AUTH_DOMAIN: text,
  VITE_FIREBASE_PROJECT_ID: text,
  VITE_FIREBASE_STORAGE_BUCKET: text,
  VITE_FIREBASE_MESSAGING_SENDER_ID: text,
  VITE_FIREBASE_APP_ID: text,
  VITE_FIREBASE_HOST: optional(address),
  VITE_AMPLITUDE_API_KEY: optional(text),
  VITE_FARO_URL: optional(address),
  VITE_APP_VERSION: textOr('0.0.0'),
  VITE_COMMIT_SHA: textOr('local'),
};
export type BuildSettings = { [Name in keyof typeof READERS]: ReturnType<(typeof READERS)[Name]> };

export function parseBuildSettings(environment: Record<string, unknown>): BuildSettings {
  const wrong: string[] = [];
  const settings = Object.entries(READERS).map(([name, read]) => {
    try {
      return [name, read(environment[name])];
    } catch {
      wrong.push(name);
      return [];
    }
  });
  if (wrong.length > 0) throw new Error(`Env validation failed: ${wrong.join(', ')}`);
  return Object.fromEntries(settings) as BuildSettings;
}

let settings: BuildSettings | undefined;

/** The settings fixed by the build; throws when one is missing or malformed. */
export const getBuildSettings = (): BuildSettings => {
  settings ??= parseBuildSettings(import.meta.env);
  return settings;
};

export const getApiBaseUrl = () => getBuildSettings().VITE_PARLONA_API_URL;
export const getGatewayBaseUrl = () => getBuildSettings().VITE_TAVIX_API_BASE_URL;
export const getAppBaseUrl = () => getBuildSettings().VITE_APP_BASE_URL;
export const getSiteBaseUrl = () => getBuildSettings().VITE_SITE_BASE_URL;
export const getTermsUrl = () => `${getSiteBaseUrl()}/agb-parlona`;
export const getPrivacyPolicyUrl = () => `${getSiteBaseUrl()}/datenschutz`;
export const getWorkspaceBaseUrl = () => getBuildSettings().VITE_WORKSPACE_BASE_URL;
export const getPusherAppKey = () => getBuildSettings().VITE_PUSHER_APP_KEY;
export const getPushToWebAppKey = () => getBuildSettings().VITE_PUSH_TO_WEB_APP_KEY;

export const isDevBuild = import.meta.env?.DEV ?? false;
export const isLocalDevHost = () => /^(localhost|127\.0\.0\.1)$/.test(pageLocation?.hostname ?? '');
/** Routes may stand behind a `#`, so the whole address is looked at. */
export const isMainWindowRoute = () => pageLocation?.href.includes('/main/') ?? false;
