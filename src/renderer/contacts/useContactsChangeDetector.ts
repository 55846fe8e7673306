import { type DependencyList, useEffect, useEffectEvent, useRef } from 'react';
import { contactsLogger } from '@/renderer/core/logging';
import type { ConnectedIntegration } from '@/renderer/data';
import { haveIntegrationContactsChanged, useAppSelector } from '@/renderer/store';

/** Tells when the CRMs may hold other contacts than before: at first, and after each of their reports. */
export function useContactsChangeDetector(
  onChange: (connectedIntegrations: ConnectedIntegration[]) => void,
  dependencies: DependencyList = [],
): void {
  const integrations = useAppSelector((state) => state.integrations.connectedIntegrations);
  const lastSeen = useRef<ConnectedIntegration[]>([]);

  const report = useEffectEvent(() => {
    contactsLogger.info('ContactsChangeDetector: onChange called');
    lastSeen.current = integrations;
    onChange(integrations);
  });

  // biome-ignore lint/correctness/useExhaustiveDependencies: the caller says when to report again
  useEffect(() => report(), dependencies);
  useEffect(() => {
    if (haveIntegrationContactsChanged(integrations, lastSeen.current)) report();
  }, [integrations]);
}
