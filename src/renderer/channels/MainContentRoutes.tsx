import { type Location, Navigate, Route, Routes, useParams } from 'react-router';
import { k, t } from '@/i18n';
import { isPersonalChannel, useAccountState } from '@/renderer/store';
import { ErrorBoundary, withOpenDialogPath } from '@/renderer/ui';
import styles from './MainContentRoutes.module.css';

/** The screen of the current route. */
export function MainContentRoutes({ location }: { location: Location }) {
  return (
    <Routes location={location}>
      <Route
        path="/channels/:id/*"
        element={
          <ErrorBoundary>
            <ChannelView />
          </ErrorBoundary>
        }
      />
      <Route path="/contacts/*" element={<Page title={t(k.global_button_goToContacts_alt)} />} />
      <Route path="*" element={<FirstPage location={location} />} />
    </Routes>
  );
}

/** A link may name a dialog without a page below it. */
function FirstPage({ location: { search, state } }: { location: Location }) {
  const pathname = withOpenDialogPath(state.pathWithDialog, '/main/channels/private');
  return <Navigate to={{ pathname, search }} replace />;
}

function ChannelView() {
  const { id } = useParams();
  const { channels } = useAccountState();
  const channel = channels.find((each) => (id === 'private' ? isPersonalChannel(each) : each.id === id));
  return channel ? <Page title={channel.getName()} /> : null;
}

const Page = ({ title }: { title: string }) => (
  <header className={styles.header}>
    <h1>{title}</h1>
  </header>
);
