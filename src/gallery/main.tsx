/*
 * Starts the gallery: it creates a store, sets the test account flag, calls showStates and then
 * renders the page inside its providers. The flag is dispatched before rendering, so the first
 * render already sees it. The memory router keeps navigation out of the address bar, starting at
 * /inbox.
 */
import '@/renderer/ui/global.css';
import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { StrictMode } from 'react';
import { createRoot } from 'react-dom/client';
import { Provider } from 'react-redux';
import { MemoryRouter } from 'react-router';
import { getInterfaceLanguage } from '@/i18n';
import { createUserStore, updateFeatureFlags } from '@/renderer/store';
import { ThemeProvider } from '@/renderer/ui';
import { Gallery } from './Gallery';
import { showStates } from './showStates';

const store = createUserStore('gallery');
store.dispatch(updateFeatureFlags({ isTestAccount: true }));
showStates();
// Language values are upper case in the app, so 'DE' becomes 'de' here.
document.documentElement.lang = getInterfaceLanguage().toLowerCase();

createRoot(document.getElementById('root')!).render(
  <StrictMode>
    <Provider store={store}>
      <QueryClientProvider client={new QueryClient()}>
        <MemoryRouter initialEntries={['/inbox']}>
          <ThemeProvider>
            <Gallery />
          </ThemeProvider>
        </MemoryRouter>
      </QueryClientProvider>
    </Provider>
  </StrictMode>,
);
