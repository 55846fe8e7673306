import * as z from 'zod/mini';

/** Absent in the local service, which shares this folder. */
const pageLocation = (globalThis as { location?: Pick<URL, 'href' | 'origin' | 'hostname'> }).location;

/** An address may be given relative to the page's origin; then one build runs on any host and port. */
const address = z.pipe(
  z.string().check(
    z.minLength(1),
    z.refine((value) => value.startsWith('/') || URL.canParse(value), 'must be an address'),
  ),
  z.transform((value) => new URL(value, pageLocation?.origin).href.replace(/\/$/, '')),
);
/** Empty counts as none, since `.env.local` can't take back a setting of `.env` in any other way. */
const optionalAddress = z.optional(z.union([z.literal(''), address]));
const text = z.string().check(z.minLength(1));
const optionalText = z._default(z.string(), '');
const flag = z.pipe(
  z.enum(['true', 'false']),
  z.transform((value) => value === 'true'),
);

const BuildSettingsSchema = z.object({
  VITE_PARLONA_API_URL: address,
  VITE_TAVIX_API_BASE_URL: address,
  VITE_HAS_TAVIX_GATEWAY: flag,
  VITE_PENDREL_BASE_URL: address,
  VITE_AGENT_API_BASE_URL: address,
  /** Where a CRM's consent ends: on `/success` or `/error` below this address. */
  VITE_OAUTH_RESULT_BASE_URL: address,
  /** Exchanges presence with Microsoft Teams for accounts on the classic PBX. */
  VITE_PRESENCE_CONNECTOR_BASE_URL: address,
  VITE_LOGIN_BASE_URL: address,
  VITE_APP_BASE_URL: address,
  VITE_WORKSPACE_BASE_URL: address,
  /** The public web site, with help centre and legal texts. */
  VITE_SITE_BASE_URL: address,
  /** The support staff's own site; only test accounts get links to it. */
  VITE_HELPDESK_BASE_URL: address,
  /** The pages of the Click2Dial extension in the browsers' stores. */
  VITE_CHROME_EXTENSION_URL: address,
  VITE_EDGE_EXTENSION_URL: address,
  VITE_FIREFOX_EXTENSION_URL: address,
  VITE_CONTENT_BASE_URL: address,
  VITE_CONTENT_SPACE_ID: text,
  /** Reads published entries only. */
  VITE_CONTENT_ACCESS_TOKEN: text,
  VITE_CRM_PROXY_ORIGIN: address,
  VITE_PUSHER_APP_KEY: text,
  VITE_PUSH_TO_WEB_APP_KEY: text,
  /** Set where the push service isn't the public one. */
  VITE_PUSHER_HOST: optionalAddress,
  VITE_FIREBASE_API_KEY: text,
  VITE_FIREBASE_AUTH_DOMAIN: text,
  VITE_FIREBASE_PROJECT_ID: text,
  VITE_FIREBASE_STORAGE_BUCKET: text,
  VITE_FIREBASE_MESSAGING_SENDER_ID: text,
  VITE_FIREBASE_APP_ID: text,
  /** Set where a service of our own stands in for the cloud. */
  VITE_FIREBASE_HOST: optionalAddress,
  VITE_AMPLITUDE_API_KEY: optionalText,
  VITE_FARO_URL: optionalText,
  VITE_APP_VERSION: z._default(text, '0.0.0'),
  VITE_COMMIT_SHA: z._default(text, 'local'),
});
export type BuildSettings = z.output<typeof BuildSettingsSchema>;

export function parseBuildSettings(environment: Record<string, unknown>): BuildSettings {
  const result = BuildSettingsSchema.safeParse(environment);
  if (result.success) return result.data;
  const names = new Set(result.error.issues.map((issue) => String(issue.path[0])));
  throw new Error(`Env validation failed: ${[...names].join(', ')}`);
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
