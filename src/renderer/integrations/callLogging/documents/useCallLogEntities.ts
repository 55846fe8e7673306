import { useEffect, useMemo, useState } from 'react';
import { type EntityDocument, isLoggedIntegrationEntity } from '@/renderer/data';
import {
  type CallLogIdentifier,
  subscribeToCallLogEntities,
  useAppSelector,
  useCurrentUser,
} from '@/renderer/store';

/** Everybody's records of a call log, live; none until the first snapshot. */
export function useEntityDocuments({ accountId, channelId, sessionId }: CallLogIdentifier) {
  const [snapshot, setSnapshot] = useState<{ sessionId: string; entities: EntityDocument[] }>();

  useEffect(() => {
    if (!accountId || !channelId || !sessionId) return;
    return subscribeToCallLogEntities({ accountId, channelId, sessionId }, (entities) =>
      setSnapshot({ sessionId, entities }),
    );
  }, [accountId, channelId, sessionId]);

  return snapshot?.sessionId === sessionId ? snapshot.entities : undefined;
}

/** The CRM records of a call log. The user's own are those they picked and those in a CRM that they have connected. */
export function useCallLogEntities(identifier: CallLogIdentifier) {
  const entities = useEntityDocuments(identifier);
  const { webUserId } = useCurrentUser();
  const connected = useAppSelector((state) => state.integrations.connectedIntegrations);

  return useMemo(() => {
    const isOwn = ({ owner, source }: EntityDocument) =>
      owner === webUserId || connected.some(({ name }) => name === source);
    const logged = entities?.filter(isLoggedIntegrationEntity) ?? [];
    return {
      isLoading: !entities,
      /** Chosen, but not in the CRM yet. */
      selectedEntities: entities?.filter((entity) => isOwn(entity) && !entity.logId) ?? [],
      loggedEntities: logged.filter(isOwn),
      /** Logged by colleagues into other CRMs. */
      unknownEntities: logged.filter((entity) => !isOwn(entity)),
    };
  }, [entities, webUserId, connected]);
}
