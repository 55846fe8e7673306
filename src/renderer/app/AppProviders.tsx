import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { type ReactNode, useEffect, useState } from 'react';
import { Provider } from 'react-redux';
import { createPersistor, createUserStore } from '@/renderer/store';
import { MediaDevicesProvider } from '@/renderer/telephony/react';

/** Offline, requests fail and say so. By default they would be paused, which a screen shows as "nothing found". */
const defaultOptions = {
  queries: { networkMode: 'always', refetchOnReconnect: true },
  mutations: { networkMode: 'always' },
} as const;

type AppProvidersProps = { userId: string; children: ReactNode };

/** Everything that belongs to one signed-in user. Mount it anew for another one. */
export function AppProviders({ userId, children }: AppProvidersProps) {
  const [store] = useState(() => createUserStore(userId));
  const [queryClient] = useState(() => new QueryClient({ defaultOptions }));
  useEffect(() => createPersistor(store), [store]);

  return (
    <Provider store={store}>
      <QueryClientProvider client={queryClient}>
        <MediaDevicesProvider>{children}</MediaDevicesProvider>
      </QueryClientProvider>
    </Provider>
  );
}
