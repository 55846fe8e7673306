/*
 * Names the window after the open channel or page, followed by the app's name, and changes it when
 * the path leads elsewhere.
 */
import { useEffect } from 'react';
import { useLocation } from 'react-router';
import { k, t } from '@/i18n';
import { routePaths } from '@/renderer/core/paths';
import { type Channel, isChannelRouteActive } from '@/renderer/store';

const APP_TITLE = 'Parlona App';

const PAGE_TITLES = [
  [routePaths.contacts, k.global_button_goToContacts_alt],
  [routePaths.statistics, k.global_button_goToStatstics_alt],
  [routePaths.aiAssistant, k.global_button_goToCallAssistant_alt],
] as const;

export function useWindowTitle(channels: readonly Channel[]): void {
  const { pathname } = useLocation();
  const page = PAGE_TITLES.find(([path]) => pathname.startsWith(path));
  // A matching channel goes before a page. If neither matches, the name is undefined and the title
  // is the app's name alone.
  const name =
    channels.find((channel) => isChannelRouteActive(pathname, channel))?.getName() ?? (page && t(page[1]));

  useEffect(() => {
    document.title = name ? `${name} - ${APP_TITLE}` : APP_TITLE;
    // After signing out the window no longer names a channel.
    return () => {
      document.title = APP_TITLE;
    };
  }, [name]);
}
