import { useLayoutEffect } from 'react';
import { useLocation, useNavigate } from 'react-router';
import { withOpenDialogPath } from '@/renderer/ui';

/** Leads on to another page. A dialog stays open above it: a link may name one without a page below. */
export function Redirect({ to }: { to: string }) {
  const navigate = useNavigate();
  const { search, state } = useLocation();
  const pathname = withOpenDialogPath(state.pathWithDialog, to);
  // The router's own `Navigate` waits until after the paint, and would undo a click that comes in between. The microtask
  // runs before the paint too, but after the layout effect in which the router begins to listen.
  useLayoutEffect(
    () => queueMicrotask(() => void navigate({ pathname, search }, { replace: true })),
    [navigate, pathname, search],
  );
  return null;
}
