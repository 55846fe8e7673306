import { useEffect, useEffectEvent, useLayoutEffect, useRef } from 'react';
import { SIDEBAR_COLLAPSABLE_WIDTH } from '@/bridge';
import { amplitudeTrack } from '@/renderer/core/analytics';
import { consumeFocusRequest, setFocusRequest } from '@/renderer/core/focusRequests';
import { PlatformBridge } from '@/renderer/core/platform';
import { useShortcut } from '../shortcuts/useShortcut';

export interface SidebarOptions {
  isCollapsed: boolean;
  setIsCollapsed: (isCollapsed: boolean) => void;
}

/** Button, shortcut and menu command all end here. */
export function useSidebarToggle(sidebar?: SidebarOptions) {
  function toggleSidebar() {
    if (!sidebar) return;
    const isCollapsed = !sidebar.isCollapsed;
    sidebar.setIsCollapsed(isCollapsed);
    amplitudeTrack({ name: isCollapsed ? 'Sidebar Collapsed' : 'Sidebar Expanded' });
  }
  const toggleWhenWide = () => {
    if (window.innerWidth >= SIDEBAR_COLLAPSABLE_WIDTH) toggleSidebar();
  };

  useShortcut('general.sidebar', toggleWhenWide);
  const onMenuCommand = useEffectEvent(toggleWhenWide);
  useEffect(() => PlatformBridge.onToggleSidebar(() => onMenuCommand()), []);

  return toggleSidebar;
}

/** The sidebar has one button to fold it, the title bar another to unfold it: what goes hands the focus to what comes. */
export function useSidebarToggleFocus(isShown = true) {
  const ref = useRef<HTMLButtonElement>(null);
  useLayoutEffect(() => {
    if (!isShown) return;
    const button = ref.current;
    if (consumeFocusRequest('sidebarToggle')) button?.focus();
    return () => {
      if (document.activeElement === button) setFocusRequest('sidebarToggle');
    };
  }, [isShown]);
  return ref;
}
