/*
 * Gives the Teams pages one shape for the presence connection, whichever of two back ends serves
 * the account. One variant reads credentials with a query and reads them again when the window
 * gets the focus; the other follows a flag in the store. In both, connecting only opens a browser
 * page, so a resolved connect doesn't mean connected: the connection shows up later through the
 * query or the flag.
 */
import { useQuery, useQueryClient } from '@tanstack/react-query';
import { useEffect } from 'react';
import { amplitudeTrack } from '@/renderer/core/analytics';
import { teamsPresenceApi } from '@/renderer/core/api';
import { getFirebaseIdToken } from '@/renderer/core/auth';
import { PlatformBridge } from '@/renderer/core/platform';
import { withWriteLimit } from '@/renderer/core/withWriteLimit';
import {
  type ConnectedIntegration,
  getAppBaseUrl,
  getBuildSettings,
  type SupportedIntegration,
  Timestamp,
} from '@/renderer/data';
import {
  deleteMicrosoftPresenceConnector,
  useAccountFeatureFlags,
  useAppDispatch,
  useAppSelector,
  useCurrentUser,
} from '@/renderer/store';

export const TEAMS = 'MICROSOFT_TEAMS';

/** No CRM, but listed and connected like one. */
export const teamsStatusSyncIntegration: SupportedIntegration & { searchTerms: string[] } = {
  id: TEAMS,
  name: TEAMS,
  displayName: 'Teams Status-Sync',
  searchTerms: ['Microsoft', 'MS', 'Teams'],
  logo: { light: '', dark: '' },
  configurationValues: [],
  features: [],
  contactAttributes: [],
  requiredContactAttributes: [],
  phoneNumberLabels: [],
  isOAuth: true,
  isEnabled: true,
  hasUniquePhoneNumberLabels: false,
};

/**
 * Fills the place of a stored connection for both variants. Its creation time is the moment this
 * module loads, not the moment the user connected.
 */
const teamsStatusSyncConnectedIntegration: ConnectedIntegration = {
  id: TEAMS,
  name: TEAMS,
  key: '',
  url: '',
  createdAt: Timestamp.now(),
};
/**
 * The query and the write after a removal must share this key, or a removed credential would stay
 * on the page.
 */
const queryKey = ['microsoft-presence-integration'];
const ANALYTICS = { integration_name: 'TEAMS SYNC', action_origin: 'user_integrations' } as const;

type TeamsPresence = {
  isLoading: boolean;
  connection: ConnectedIntegration | undefined;
  connect: () => Promise<void>;
  disconnect: () => Promise<void>;
  /** Only while the authorisation lacks a right that the sync needs by now. */
  reconnect?: () => Promise<void>;
};

/** The exchange of presence with Microsoft Teams. Each kind of PBX has a back end of its own for it. */
export function useTeamsPresenceIntegration(): TeamsPresence {
  const hasZelPbx = !!useAccountFeatureFlags().hasZelPbx;
  // Hooks can't be called conditionally, so both variants run on each render. The argument keeps
  // this one from fetching for an account that doesn't use it.
  const onZel = useMicrosoftPresenceCredentials(hasZelPbx);
  const onClassic = useConnector();
  return hasZelPbx ? onZel : onClassic;
}

function useMicrosoftPresenceCredentials(enabled: boolean): TeamsPresence {
  const { masterSipId, webUserId } = useCurrentUser();
  const queryClient = useQueryClient();
  const {
    data: credential,
    isLoading,
    refetch,
  } = useQuery({
    queryKey,
    // Only the first credential counts. None becomes null, because a query function may not
    // resolve to undefined.
    queryFn: async () => (await teamsPresenceApi.getTeamsPresenceCredentials())[0] ?? null,
    enabled,
  });
  // The user comes back from the consent in another window, while this one has stayed visible.
  useEffect(() => {
    // A manual refetch ignores the query's enabled option, so the listener itself has to be left
    // out.
    if (!enabled) return;
    // With cancelRefetch off, a focus during a running read joins that read instead of starting
    // another.
    const readAgain = () => void refetch({ cancelRefetch: false });
    window.addEventListener('focus', readAgain);
    return () => window.removeEventListener('focus', readAgain);
  }, [enabled, refetch]);

  function openConsent() {
    // The two parts are joined without a separator: '123' and 'w0' become '123w0'.
    const query = new URLSearchParams({ targetWebuserId: masterSipId + webUserId });
    PlatformBridge.openInBrowser(`${getAppBaseUrl()}/external-presence/microsoft/redirect?${query}`);
  }
  // This is also the first half of a reconnect, which opens the consent page only after it
  // resolves. If the deletion fails, the cached credential stays and no page opens. With no
  // credential known, just the cache is cleared.
  async function remove() {
    if (credential) await withWriteLimit(() => teamsPresenceApi.deleteTeamsPresenceCredential(credential.id));
    // It is gone even if the next read fails.
    queryClient.setQueryData(queryKey, null);
    void refetch();
  }
  // The comparison with false matters: a missing credential or scope gives undefined and proposes
  // nothing. The scope is compared by whole words, so 'User.Read Presence.Read' lacks the right,
  // while 'User.Read Presence.Read.All' has it. A failed credential is left to
  // authenticationRequired.
  const lacksScope =
    !credential?.failed && credential?.scope?.split(' ').includes('Presence.Read.All') === false;

  return {
    isLoading,
    connection: credential
      ? { ...teamsStatusSyncConnectedIntegration, authenticationRequired: credential.failed }
      : undefined,
    // Being async turns an error thrown while opening the page into a rejection, which the
    // caller's catch can report.
    async connect() {
      amplitudeTrack({ name: 'Integration Connect Button Clicked', properties: ANALYTICS });
      openConsent();
    },
    disconnect() {
      amplitudeTrack({ name: 'Integration Disconnect Button Clicked', properties: ANALYTICS });
      return remove();
    },
    reconnect: lacksScope ? () => remove().then(openConsent) : undefined,
  };
}

function useConnector(): TeamsPresence {
  const dispatch = useAppDispatch();
  const { id } = useCurrentUser();
  // Undefined is taken as still loading, and false as not connected.
  const isConnected = useAppSelector((state) => state.user.hasMicrosoftPresenceConnector);
  return {
    isLoading: isConnected === undefined,
    connection: isConnected ? teamsStatusSyncConnectedIntegration : undefined,
    connect: openTeamsPresenceConnector,
    disconnect: () => withWriteLimit(() => deleteMicrosoftPresenceConnector(dispatch, id)),
  };
}

/** The address carries the ID token, and must never be logged. */
async function openTeamsPresenceConnector(): Promise<void> {
  // The page opens only once the token is there; if that fails, the rejection goes to whoever
  // called connect.
  const query = new URLSearchParams({ token: await getFirebaseIdToken(false, 0) });
  PlatformBridge.openInBrowser(`${getBuildSettings().VITE_PRESENCE_CONNECTOR_BASE_URL}/oauth/start?${query}`);
}
