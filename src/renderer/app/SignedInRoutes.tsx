import { useEffect } from 'react';
import { Route, Routes } from 'react-router';
import { routePaths } from '@/renderer/core/paths';
import { useCurrentUser } from '@/renderer/store';
import { MultiCallStateProvider } from '@/renderer/telephony/react';
import { DialogRoutes, NavigateOnMount } from '@/renderer/ui';
import { hideStartupSpinner } from './hideStartupSpinner';
import { MainLayout } from './layout/MainLayout';

export function SignedInRoutes() {
  useEffect(hideStartupSpinner, []);
  return (
    <Routes>
      <Route path={`${routePaths.main}/*`} element={<MainRoute />} />
      <Route path="*" element={<NavigateOnMount to={routePaths.main} replace />} />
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
