import clsx from 'clsx';
import { memo } from 'react';
import { type Location, Route, Routes } from 'react-router';
import { CallOverlay } from '@/renderer/calling/overlay/CallOverlay';
import { routePaths } from '@/renderer/core/paths';
import { useCurrentUser } from '@/renderer/store';
import type { CallView } from '@/renderer/telephony/react';
import { ErrorBoundary, lazyView } from '@/renderer/ui';
import styles from './MainContentRoutes.module.css';
import { ChannelView } from './view/ChannelView';
import { readLastVisitedChannel } from './view/lastVisitedChannel';
import { Redirect } from './view/Redirect';

const ContactsView = lazyView(
  async () => (await import('@/renderer/contacts/list/ContactsView')).ContactsView,
);
const AssistantView = lazyView(
  async () => (await import('@/renderer/ai/agents/AssistantView')).AssistantView,
);

const SCREENS = {
  '/contacts/*': ContactsView,
  '/ai-assistant/*': AssistantView,
  '/channels/:id/*': ChannelView,
  '*': LastVisitedChannelRedirect,
};

/** Made once, so that a dialog or a call that comes and goes doesn't draw the screen again. */
const SCREEN_ROUTES = Object.entries(SCREENS).map(([path, Screen]) => (
  <Route
    key={path}
    path={path}
    element={
      <ErrorBoundary key={path}>
        <Screen />
      </ErrorBoundary>
    }
  />
));

type MainContentRoutesProps = {
  location: Location;
  activeCall?: CallView | null;
  /** Of the screen alone, which the call's card lies on. */
  className?: string;
};

/** The screen of the current route, with the call that runs beside it. */
export const MainContentRoutes = memo(function MainContentRoutes({
  location,
  activeCall,
  className,
}: MainContentRoutesProps) {
  return (
    <div className={styles.content}>
      <div className={clsx(styles.screen, className)}>
        <Routes location={location}>{SCREEN_ROUTES}</Routes>
      </div>
      <CallOverlay activeCall={activeCall} />
    </div>
  );
});

function LastVisitedChannelRedirect() {
  const { masterSipId } = useCurrentUser();
  return <Redirect to={routePaths.channel(readLastVisitedChannel(masterSipId))} />;
}
