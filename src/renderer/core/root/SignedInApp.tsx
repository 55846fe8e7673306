/*
 * Wraps the signed-in root in its providers, with the network status inside `AppProviders`, and
 * hands both `AppProviders` and the root the same user id.
 */
import { AppProviders } from './AppProviders';
import { NetworkStatusProvider } from './NetworkStatusProvider';
import { SignedInRoot } from './SignedInRoot';

/** Loaded once somebody has signed in. */
export default function SignedInApp({ userId }: { userId: string }) {
  return (
    <AppProviders userId={userId}>
      <NetworkStatusProvider>
        <SignedInRoot userId={userId} />
      </NetworkStatusProvider>
    </AppProviders>
  );
}
