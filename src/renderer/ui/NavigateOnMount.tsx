import { useEffect, useState } from 'react';
import type { NavigateOptions, To } from 'react-router';
import { useGuardedNavigate } from '@/renderer/store';

type NavigateOnMountProps = NavigateOptions & {
  to: To;
  /** Hides an open slide-over on the way. */
  autoHideSlideOver?: boolean;
};

/** A redirect between pages of a dialog or of the setup. Later changes of its props do nothing. */
export function NavigateOnMount(props: NavigateOnMountProps) {
  const navigate = useGuardedNavigate();
  const [{ to, autoHideSlideOver = false, ...options }] = useState(props);
  // biome-ignore lint/correctness/useExhaustiveDependencies: it navigates once.
  useEffect(() => navigate(to, autoHideSlideOver, options), []);
  return null;
}
