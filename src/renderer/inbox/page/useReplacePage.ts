import { useLocation } from 'react-router';
import { useGuardedNavigate } from '@/renderer/store';
import { withOpenDialogPath } from '@/renderer/ui';

/**
 * For the inbox's own redirects. An open dialog and slide-over stay, and the history entry is replaced: the back
 * button would only run into the redirect again.
 */
export function useReplacePage(): (path: string, from?: string) => void {
  const { pathname, search, state } = useLocation();
  const navigate = useGuardedNavigate();
  const shownPath: string = state?.pathWithDialog ?? pathname;
  return (path, from) => {
    // The address changes before the page does: the user may already be on the way elsewhere.
    const [addressedPath] = window.location.hash.slice(1).split('?');
    if (addressedPath !== shownPath) return;
    navigate({ pathname: withOpenDialogPath(shownPath, path), search }, false, {
      replace: true,
      state: { from },
    });
  };
}
