import { AppProviders } from './AppProviders';
import { NetworkStatusProvider } from './NetworkStatusProvider';
import { registerViews } from './registerViews';
import { SignedInRoot } from './SignedInRoot';

registerViews();

export function SignedInApp({ userId }: { userId: string }) {
  return (
    <AppProviders userId={userId}>
      <NetworkStatusProvider>
        <SignedInRoot userId={userId} />
      </NetworkStatusProvider>
    </AppProviders>
  );
}
