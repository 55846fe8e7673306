import { Navigate, useLocation } from 'react-router';
import { withOpenDialogPath } from '@/renderer/ui';

/** Leads on to another page. A dialog stays open above it: a link may name one without a page below. */
export function Redirect({ to }: { to: string }) {
  const { search, state } = useLocation();
  return <Navigate to={{ pathname: withOpenDialogPath(state.pathWithDialog, to), search }} replace />;
}
