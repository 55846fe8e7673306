import { startTransition, useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { useLocation, useNavigate } from 'react-router';
import {
  HAND_OVER_PATH,
  hasLoginExpired,
  isPageOf,
  readExpiredUserId,
  SessionError,
  type SessionErrorCode,
  storeLoginUserId,
} from '@/renderer/core/auth';
import { appLogger } from '@/renderer/core/logging';
import { restartPage } from '@/renderer/core/platform';
import { firestoreWorkerClient, inboxWorkerClient } from '@/renderer/store';
import { useSnackbar } from '@/renderer/ui';
import { type AuthState, followAuthState, readLastUserId } from './followAuthState';

/** Who is signed in. The background workers run only as long as somebody is. */
export function useAuthState(onSignInError: (code: SessionErrorCode | undefined) => void): AuthState {
  const [authState, setAuthState] = useState<AuthState>(() => {
    const lastUserId = readLastUserId();
    return lastUserId && isPageOf(lastUserId)
      ? { status: 'signedIn', userId: lastUserId }
      : { status: 'loading' };
  });
  const userId = authState.status === 'signedIn' ? authState.userId : undefined;
  useWorkers(userId);
  /** Who has been at the address that is open. */
  const visitorId = useRef(userId ?? readExpiredUserId());
  const { pathname } = useLocation();
  const navigate = useNavigate();
  const { closeSnackbar } = useSnackbar();

  const change = useEffectEvent((next: AuthState) => {
    const nextUserId = next.status === 'signedIn' ? next.userId : undefined;
    if (nextUserId && !isPageOf(nextUserId)) {
      // The next page starts with whoever this says, and at an address of their own.
      storeLoginUserId(nextUserId);
      if (pathname !== HAND_OVER_PATH) history.replaceState(null, '', '#/');
      restartPage();
      return;
    }
    if (nextUserId === userId && next.status === authState.status) return;
    // Some stay until they are closed, name a customer and offer another try.
    if (userId) closeSnackbar();
    // Another person may sign in next. Only after an expired login the same one comes back to where they were.
    const isReturning = nextUserId ? nextUserId === visitorId.current : hasLoginExpired();
    const isLeaving = visitorId.current && pathname !== HAND_OVER_PATH && !isReturning;
    visitorId.current = nextUserId ?? (isLeaving ? undefined : visitorId.current);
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

/** A listener made before its worker stays silent for good; a layout effect runs before those of any screen. */
function useWorkers(userId: string | undefined) {
  useLayoutEffect(() => {
    if (!userId) return;
    appLogger.info('Creating firestore worker…');
    firestoreWorkerClient.createWorker();
    return () => {
      appLogger.info('Destroying firestore and inbox worker…');
      firestoreWorkerClient.destroy();
      inboxWorkerClient.destroy();
    };
  }, [userId]);
}
