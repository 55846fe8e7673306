import { useLocation } from 'react-router';
import { routePaths } from '@/renderer/core/paths';
import { buildDialogPath, getDialogPathPart } from '@/renderer/ui';

/** The integration pages stand in the settings dialog and, in a reduced form, in the setup. */
export function useIntegrationPaths() {
  const { pathname } = useLocation();
  const isSetup = pathname.startsWith(routePaths.setupIntegrations) && !getDialogPathPart(pathname);
  const list = isSetup
    ? routePaths.setupIntegrations
    : `${buildDialogPath(pathname, 'settings')}/integrations`;
  return {
    isSetup,
    list,
    connect: (name: string) => `${list}/${encodeURIComponent(name)}/connect`,
    detail: (name: string) => `${list}/${encodeURIComponent(name)}/detail`,
  };
}
