import { type ComponentType, useEffect, useState } from 'react';
import { ViewLoadError } from './errors/ViewLoadError';

/**
 * A component that is loaded when it is first shown; until then `Loading` stands for it, or nothing. React's `lazy`
 * would do the same, but what comes out of a `Suspense` is held back for 300 ms.
 */
export function lazyView<Props extends object>(
  load: () => Promise<ComponentType<Props>>,
  Loading?: ComponentType<Props>,
): ComponentType<Props> {
  let loaded: ComponentType<Props> | undefined;

  return function LazyView(props: Props) {
    const [View, setView] = useState(() => loaded);
    const [failure, setFailure] = useState<ViewLoadError>();
    useEffect(() => {
      // Another instance may have loaded it since this one was rendered.
      if (loaded) return setView(() => loaded);
      load().then(
        (view) => {
          loaded = view;
          setView(() => view);
        },
        (error) => setFailure(new ViewLoadError(error)),
      );
    }, []);
    if (failure) throw failure;
    const Shown = View ?? Loading;
    return Shown ? <Shown {...props} /> : null;
  };
}
