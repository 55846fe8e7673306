import { memo, useEffect, useEffectEvent, useLayoutEffect, useMemo, useRef } from 'react';
import { NavigationType, Route, Routes, useMatch, useNavigate, useNavigationType } from 'react-router';
import { CallOverlay } from '@/renderer/calling/overlay/CallOverlay';
import { hideStartupSpinner } from '@/renderer/core/hideStartupSpinner';
import { routePaths } from '@/renderer/core/paths';
import { getStartPath } from '@/renderer/settings/setup/setupProgress';
import { useCurrentUser } from '@/renderer/store';
import { useMultiCall } from '@/renderer/telephony/react';
import { ConfirmDialogLayer, DialogRoutes, lazyView, NavigateOnMount } from '@/renderer/ui';
import { AppErrorBoundary } from './AppErrorBoundary';
import { MainLayout } from './layout/MainLayout';
import { StartTroubleScreen } from './login/StartTroubleScreen';
import { useGrantedFeatures } from './useGrantedFeatures';
import { useStartTrouble } from './useStartTrouble';

const Setup = lazyView(async () => (await import('@/renderer/settings/setup/Setup')).Setup);
const AudioSetupRoute = lazyView(
  async () => (await import('@/renderer/settings/setup/AudioSetupRoute')).AudioSetupRoute,
);

/** `isConfirmed` is false while the current user is the one of the last run. */
export function SignedInRoutes({ isConfirmed }: { isConfirmed: boolean }) {
  useLateSetup(isConfirmed);
  useMainViewForCalls();
  useGrantedFeatures();
  return (
    <AppErrorBoundary footer={<CallCardAlone />}>
      <Screens isConfirmed={isConfirmed} />
    </AppErrorBoundary>
  );
}

const CallCardAlone = () => (
  <>
    <CallOverlay activeCall={useMultiCall().activeCall} />
    <ConfirmDialogLayer />
  </>
);

const Screens = memo(function Screens({ isConfirmed }: { isConfirmed: boolean }) {
  const { onboarding } = useCurrentUser();
  // The browser's Back leads from the main view to the wizard that the user has finished.
  const isLeftBehind = useNavigationType() === NavigationType.Pop && onboarding.completed;
  return (
    <Routes>
      <Route path={`${routePaths.main}/*`} element={<MainView isConfirmed={isConfirmed} />} />
      <Route
        path={`${routePaths.setup}/*`}
        element={
          isLeftBehind ? (
            <NavigateOnMount to={getStartPath(onboarding)} replace />
          ) : (
            <DialogRoutes path={routePaths.setup}>
              <Setup />
            </DialogRoutes>
          )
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
});

const MainView = memo(function MainView({ isConfirmed }: { isConfirmed: boolean }) {
  const { activeCall } = useMultiCall();
  const trouble = useStartTrouble(!isConfirmed);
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
  return trouble && !activeCall ? <StartTroubleScreen trouble={trouble} /> : view;
});

/** The cache leads to the main view; the server may then say that the user has to pass the setup again. */
function useLateSetup(isConfirmed: boolean) {
  const { onboarding } = useCurrentUser();
  const isInCall = useMultiCall().activeCall !== null;
  const navigate = useNavigate();
  const isToBeChecked = useRef(!isConfirmed);
  const check = useEffectEvent(() => {
    isToBeChecked.current = false;
    if (!onboarding.completed) void navigate(getStartPath(onboarding), { replace: true });
  });
  useEffect(() => {
    if (isConfirmed && !isInCall && isToBeChecked.current) check();
  }, [isConfirmed, isInCall]);
}

/** Only the main view has a place for the call's card. */
function useMainViewForCalls() {
  const isInCall = useMultiCall().activeCall !== null;
  const isMainView = useMatch(`${routePaths.main}/*`) !== null;
  const navigate = useNavigate();
  useEffect(() => {
    if (isInCall && !isMainView) void navigate(routePaths.main, { replace: true });
  }, [isInCall, isMainView, navigate]);
}
