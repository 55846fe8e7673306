import { memo, useEffect, useEffectEvent, useLayoutEffect, useMemo, useRef } from 'react';
import { Route, Routes, useNavigate } from 'react-router';
import type { Language } from '@/i18n';
import { hideStartupSpinner } from '@/renderer/core/hideStartupSpinner';
import { routePaths } from '@/renderer/core/paths';
import { getStartPath } from '@/renderer/settings/setup/setupProgress';
import { useCurrentUser } from '@/renderer/store';
import { MultiCallStateProvider, useMultiCall } from '@/renderer/telephony/react';
import { DialogRoutes, lazyView, NavigateOnMount } from '@/renderer/ui';
import { LanguageSwitch } from './LanguageSwitch';
import { MainLayout } from './layout/MainLayout';
import { AccountErrorScreen } from './login/AccountErrorScreen';
import { useGrantedFeatures } from './useGrantedFeatures';
import { useIsAccountOverdue } from './useIsAccountOverdue';

const Setup = lazyView(async () => (await import('@/renderer/settings/setup/Setup')).Setup);
const AudioSetupRoute = lazyView(
  async () => (await import('@/renderer/settings/setup/AudioSetupRoute')).AudioSetupRoute,
);

type SignedInRoutesProps = {
  /** False while the current user is the one of the last run. */
  isConfirmed: boolean;
  language: Language | undefined;
};

export function SignedInRoutes({ isConfirmed, language }: SignedInRoutesProps) {
  const user = useCurrentUser();
  useLateSetup(isConfirmed);
  useGrantedFeatures();
  return (
    <Routes>
      <Route
        path={`${routePaths.main}/*`}
        element={
          <MultiCallStateProvider user={user}>
            <MainView isConfirmed={isConfirmed} />
            <LanguageSwitch language={language} />
          </MultiCallStateProvider>
        }
      />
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
      <Route path="*" element={<NavigateOnMount to={getStartPath(user.onboarding)} replace />} />
    </Routes>
  );
}

const MainView = memo(function MainView({ isConfirmed }: { isConfirmed: boolean }) {
  const { activeCall } = useMultiCall();
  const isOverdue = useIsAccountOverdue(!isConfirmed);
  // In the frame that shows the app, not in the one after.
  useLayoutEffect(hideStartupSpinner, []);
  // The same element each time, so that a change of the call or the connection doesn't draw everything again.
  const view = useMemo(
    () => (
      // Other dialogs would show settings that the cache doesn't hold, and write them back.
      <DialogRoutes path={routePaths.main} types={isConfirmed ? undefined : ['omnibar']}>
        <MainLayout isConfirmed={isConfirmed} />
      </DialogRoutes>
    ),
    [isConfirmed],
  );
  return isOverdue && !activeCall ? <AccountErrorScreen /> : view;
});

/** The cache leads to the main view; the server may then say that the user has to pass the setup again. */
function useLateSetup(isConfirmed: boolean) {
  const { onboarding } = useCurrentUser();
  const navigate = useNavigate();
  const hasStartedUnconfirmed = useRef(!isConfirmed);
  const check = useEffectEvent(() => {
    if (!onboarding.completed) void navigate(getStartPath(onboarding), { replace: true });
  });
  useEffect(() => {
    if (isConfirmed && hasStartedUnconfirmed.current) check();
  }, [isConfirmed]);
}
