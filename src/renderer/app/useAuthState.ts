import { startTransition, useEffect, useEffectEvent, useState } from 'react';
import { useLocation, useNavigate } from 'react-router';
import { HAND_OVER_PATH, hasLoginExpired, SessionError, type SessionErrorCode } from '@/renderer/core/auth';
import { appLogger } from '@/renderer/core/logging';
import { firestoreWorkerClient, inboxWorkerClient } from '@/renderer/store';
import { type AuthState, followAuthState } from './followAuthState';

/** Who is signed in. Both background workers run exactly as long as somebody is. */
export function useAuthState(onSignInError: (code: SessionErrorCode | undefined) => void): AuthState {
  const [authState, setAuthState] = useState<AuthState>({ status: 'loading' });
  const { pathname } = useLocation();
  const navigate = useNavigate();

  const change = useEffectEvent((next: AuthState) => {
    const userBefore = authState.status === 'signedIn' ? authState.userId : undefined;
    const user = next.status === 'signedIn' ? next.userId : undefined;
    if (user === userBefore && next.status === authState.status) return;
    // A listener made before its worker stays silent for good, so the workers start before any screen is mounted.
    if (user) {
      appLogger.info('Creating firestore and inbox worker…');
      firestoreWorkerClient.createWorker();
      inboxWorkerClient.createWorker();
    } else if (userBefore) {
      appLogger.info('Destroying firestore and inbox worker…');
      firestoreWorkerClient.destroy();
      inboxWorkerClient.destroy();
    }
    // Another person may sign in next. Only after an expired login the same one comes back to where they were.
    const isLeaving = userBefore && pathname !== HAND_OVER_PATH && !hasLoginExpired();
    // Routes change in a transition, and the new state has to come with the new route.
    startTransition(() => {
      if (isLeaving) navigate('/', { replace: true });
      setAuthState(next);
    });
  });
  const reportError = useEffectEvent((error: unknown) => {
    onSignInError(error instanceof SessionError ? error.code : undefined);
  });

  useEffect(
    () =>
      followAuthState(
        (state) => change(state),
        (error) => reportError(error),
      ),
    [],
  );
  return authState;
}
