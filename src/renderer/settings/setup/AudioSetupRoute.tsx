/*
 * Wraps the audio step in the setup frame and leaves the setup half a second after the user
 * finishes, whether by the step's own button or the one in the footer.
 */
import { useState } from 'react';
import { useGuardedNavigate } from '@/renderer/store';
import { useTimeout } from '@/renderer/ui';
import { AudioSetupStep } from './AudioSetupStep';
import { SetupPageLayout } from './SetupPageLayout';
import { leaveSetup } from './setupProgress';
import { usePrivateNumberSync } from './usePrivateNumberSync';

const FINISH_DELAY_MS = 500;

/** The audio step alone, for a known user on a new computer. */
export function AudioSetupRoute() {
  const navigate = useGuardedNavigate();
  const [isFinishing, setIsFinishing] = useState(false);
  const finish = () => setIsFinishing(true);
  // The delay is null until finish has been called. A second click sets the same state again and
  // so doesn't start another wait.
  useTimeout(() => leaveSetup(navigate), isFinishing ? FINISH_DELAY_MS : null);
  usePrivateNumberSync();
  return (
    <SetupPageLayout openApp={finish} isFinishing={isFinishing}>
      <AudioSetupStep nextStep={finish} />
    </SetupPageLayout>
  );
}
