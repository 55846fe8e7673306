import { useEffect } from 'react';
import { Route, Routes } from 'react-router';
import { useCurrentUser } from '@/renderer/store';
import { MultiCallStateProvider } from '@/renderer/telephony/react';
import { DialogRoutes, NavigateOnMount } from '@/renderer/ui';
import { hideStartupSpinner } from './hideStartupSpinner';
import { MainLayout } from './layout/MainLayout';

export function SignedInRoutes() {
  useEffect(hideStartupSpinner, []);
  return (
    <Routes>
      <Route path="/main/*" element={<MainRoute />} />
      <Route path="*" element={<NavigateOnMount to="/main" replace />} />
    </Routes>
  );
}

function MainRoute() {
  const user = useCurrentUser();
  return (
    <MultiCallStateProvider user={user}>
      <DialogRoutes path="/main">
        <MainLayout />
      </DialogRoutes>
    </MultiCallStateProvider>
  );
}
