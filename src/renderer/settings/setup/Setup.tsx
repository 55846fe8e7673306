/*
 * Runs the setup wizard by the address: the path selects the step, and the step's place in STEPS
 * gives its number, its neighbours and the buttons in the frame. Each path shown is written to the
 * user's document as progress. The last step has no next route, so its nextStep completes the
 * setup instead: it stores the completion first and leaves the wizard only if that worked.
 */
import { useEffect, useEffectEvent } from 'react';
import { matchPath, Route, Routes, useLocation } from 'react-router';
import { k, t } from '@/i18n';
import { appLogger } from '@/renderer/core/logging';
import { routePaths } from '@/renderer/core/paths';
import { PlatformBridge, tellCrmFrameReady } from '@/renderer/core/platform';
import { updateUser, useCurrentUser, useGuardedNavigate } from '@/renderer/store';
import { NavigateOnMount, useRequest } from '@/renderer/ui';
import { AudioSetupStep } from './AudioSetupStep';
import { SetupIntegrationsStep } from './SetupIntegrationsStep';
import { SetupPageLayout } from './SetupPageLayout';
import { SetupWelcomeStep } from './SetupWelcomeStep';
import { leaveSetup } from './setupProgress';
import { usePrivateNumberSync } from './usePrivateNumberSync';

/**
 * The order is the order of the wizard, and back, next and skip are all derived from it.
 * SetupStepper draws a fixed three dots, so a step added here needs one there.
 */
const STEPS = [
  { route: routePaths.setupStart, Screen: SetupWelcomeStep },
  { route: routePaths.setupAudio, Screen: AudioSetupStep, canBeSkipped: true },
  { route: routePaths.setupIntegrations, Screen: SetupIntegrationsStep, hasNestedRoutes: true },
];

const patternOf = ({ route, hasNestedRoutes }: (typeof STEPS)[number]) =>
  hasNestedRoutes ? `${route}/*` : route;

/** The wizard of a user's first start. */
export function Setup() {
  const { pathname } = useLocation();
  const navigate = useGuardedNavigate();
  const { openApp, isFinishing } = useFinish();
  usePrivateNumberSync();
  useProgressRecord(pathname, isFinishing);
  useEffect(() => tellCrmFrameReady('setup'), []);

  // A CRM's frame begins without the welcome.
  const firstIndex = PlatformBridge.isEmbeddedInCti() ? 1 : 0;
  // An unknown path gives -1 and so no step. Both that and a step before the first allowed one
  // lead to the redirect, which replaces the history entry so that going back doesn't end up there
  // again.
  const index = STEPS.findIndex((step) => matchPath(patternOf(step), pathname));
  const step = STEPS[index];
  if (!step || index < firstIndex) return <NavigateOnMount to={STEPS[firstIndex]!.route} replace />;

  const nextRoute = STEPS[index + 1]?.route;
  const nextStep = nextRoute ? () => navigate(nextRoute, false) : openApp;
  // In a CRM's frame the audio step has index 1: it is shown as step 2, has no way back because 1
  // > 1 is false, and can be skipped to the integrations. The Route's path is cut to what follows
  // the setup's own path, as nested routes expect.
  return (
    <SetupPageLayout
      step={index + 1}
      backRoute={index > firstIndex ? STEPS[index - 1]?.route : undefined}
      skipRoute={step.canBeSkipped ? nextRoute : undefined}
      openApp={nextRoute ? undefined : openApp}
      isFinishing={isFinishing}
    >
      <Routes>
        <Route
          path={patternOf(step).slice(routePaths.setup.length)}
          element={<step.Screen nextStep={nextStep} />}
        />
      </Routes>
    </SetupPageLayout>
  );
}

/** Notes the step in the user's document, so that the next start goes on there. */
function useProgressRecord(path: string, isFinishing: boolean) {
  const { id, onboarding } = useCurrentUser();
  const record = useEffectEvent((shownPath: string) => {
    // Behind the write that completes the setup, this one would undo it.
    if (isFinishing) return;
    updateUser(id, { onboarding: { path: shownPath, completed: onboarding.completed } }).catch((error) =>
      appLogger.error(`Could not update setup for user ${id}`, error),
    );
  });
  // Only a new path triggers a write. The effect event still sees the latest onboarding and
  // isFinishing, while as dependencies they would make each update of the user write again.
  useEffect(() => record(path), [path]);
}

function useFinish() {
  const { id } = useCurrentUser();
  const navigate = useGuardedNavigate();
  const [run, isFinishing] = useRequest(
    `Could not complete setup for user ${id}`,
    t(k.global_notification_genericError),
  );

  async function openApp() {
    // Keeps a second click from sending the completion twice, as the footer and the last step's
    // button both lead here.
    if (isFinishing) return;
    const complete = () => updateUser(id, { onboarding: { path: '', completed: true } });
    // If the write fails, the user stays in the wizard and can try again.
    if (await run(complete)) leaveSetup(navigate);
  }

  return { openApp, isFinishing };
}
