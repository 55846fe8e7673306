import { useEffect } from 'react';
import { Route, Routes } from 'react-router';
import { routePaths } from '@/renderer/core/paths';
import { getStartPath } from '@/renderer/settings/setup/setupProgress';
import { useCurrentUser } from '@/renderer/store';
import { MultiCallStateProvider } from '@/renderer/telephony/react';
import { DialogRoutes, lazyView, NavigateOnMount } from '@/renderer/ui';
import { hideStartupSpinner } from './hideStartupSpinner';
import { MainLayout } from './layout/MainLayout';
import { useGrantedFeatures } from './useGrantedFeatures';

const Setup = lazyView(async () => (await import('@/renderer/settings/setup/Setup')).Setup);
const AudioSetupRoute = lazyView(
  async () => (await import('@/renderer/settings/setup/AudioSetupRoute')).AudioSetupRoute,
);

export function SignedInRoutes() {
  const { onboarding } = useCurrentUser();
  useGrantedFeatures();
  useEffect(hideStartupSpinner, []);
  return (
    <Routes>
      <Route path={`${routePaths.main}/*`} element={<MainRoute />} />
      <Route
        path={`${routePaths.setup}/*`}
        element={
          <DialogRoutes path={routePaths.setup}>
            <Setup />
          </DialogRoutes>
        }
      />
      <Route
        path={`${routePaths.audioSetup}/*`}
        element={
          <DialogRoutes path={routePaths.audioSetup}>
            <AudioSetupRoute />
          </DialogRoutes>
        }
      />
      <Route path="/onboarding/*" element={<NavigateOnMount to={routePaths.setupStart} replace />} />
      <Route path="*" element={<NavigateOnMount to={getStartPath(onboarding)} replace />} />
    </Routes>
  );
}

function MainRoute() {
  const user = useCurrentUser();
  return (
    <MultiCallStateProvider user={user}>
      <DialogRoutes path={routePaths.main}>
        <MainLayout />
      </DialogRoutes>
    </MultiCallStateProvider>
  );
}
