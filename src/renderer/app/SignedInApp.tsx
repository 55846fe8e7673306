import { memo } from 'react';
import { AppProviders } from './AppProviders';
import { NetworkStatusProvider } from './NetworkStatusProvider';
import { registerViews } from './registerViews';
import { SignedInRoot } from './SignedInRoot';

registerViews();

/** Not drawn again with each change of the address: what follows that asks for it itself. */
export const SignedInApp = memo(function SignedInApp({ userId }: { userId: string }) {
  return (
    <AppProviders userId={userId}>
      <NetworkStatusProvider>
        <SignedInRoot userId={userId} />
      </NetworkStatusProvider>
    </AppProviders>
  );
});
