import clsx from 'clsx';
import { type Location, Navigate, Route, Routes, useParams } from 'react-router';
import { k, t } from '@/i18n';
import { InboxAllIllustration } from '@/renderer/assets/illustrations';
import { CallOverlay } from '@/renderer/calling/overlay/CallOverlay';
import { ContactsView } from '@/renderer/contacts/ContactsView';
import { PERSONAL_CHANNEL_ROUTE_ID, routePaths } from '@/renderer/core/paths';
import { isPersonalChannel, useAccountState } from '@/renderer/store';
import type { CallView } from '@/renderer/telephony/react';
import {
  BasePageLayout,
  EmptyState,
  ErrorBoundary,
  NavigateOnMount,
  withOpenDialogPath,
} from '@/renderer/ui';
import styles from './MainContentRoutes.module.css';

type MainContentRoutesProps = {
  location: Location;
  activeCall?: CallView | null;
  className?: string;
};

/** The screen of the current route, with the call that runs beside it. */
export function MainContentRoutes({ location, activeCall, className }: MainContentRoutesProps) {
  return (
    <div className={clsx(styles.content, className)}>
      <Routes location={location}>
        <Route path="/channels/:id/*" element={<ChannelView />} />
        <Route
          path="/contacts/*"
          element={
            <ErrorBoundary>
              <ContactsView />
            </ErrorBoundary>
          }
        />
        <Route path="*" element={<FirstPage location={location} />} />
      </Routes>
      <CallOverlay activeCall={activeCall} />
    </div>
  );
}

/** A link may name a dialog without a page below it. */
function FirstPage({ location: { search, state } }: { location: Location }) {
  const pathname = withOpenDialogPath(state.pathWithDialog, routePaths.personalChannel);
  return <Navigate to={{ pathname, search }} replace />;
}

function ChannelView() {
  const { id } = useParams();
  const { channels } = useAccountState();
  const channel = channels.find((each) =>
    id === PERSONAL_CHANNEL_ROUTE_ID ? isPersonalChannel(each) : each.id === id,
  );
  if (!channel) {
    const isGone = channels.length > 0 && id !== PERSONAL_CHANNEL_ROUTE_ID;
    return isGone && <NavigateOnMount to={routePaths.personalChannel} />;
  }
  return (
    <ErrorBoundary key={channel.id}>
      <BasePageLayout headline={channel.getName()}>
        <EmptyState image={<InboxAllIllustration />} text={t(k.callList_text_emptyState)} />
      </BasePageLayout>
    </ErrorBoundary>
  );
}
