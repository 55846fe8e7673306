import type { ComponentType } from 'react';
import { lazyView } from './lazyView';

type Loaders<Views> = { [Type in keyof Views]?: () => Promise<ComponentType<Views[Type]>> };

/**
 * Views that other areas own, loaded when they are first shown. The app root registers them, so that
 * the kit imports no screen.
 */
export class LazyViews<Views extends Record<keyof Views, object>> {
  readonly #views: { [Type in keyof Views]?: ComponentType<Views[Type]> } = {};
  readonly #Loading?: ComponentType<Views[keyof Views]>;

  constructor(Loading?: ComponentType<Views[keyof Views]>) {
    this.#Loading = Loading;
  }

  register(loaders: Loaders<Views>) {
    for (const type of Object.keys(loaders) as (keyof Views)[]) {
      const load = loaders[type];
      if (load) this.#views[type] = lazyView(load, this.#Loading);
    }
  }

  get<Type extends keyof Views>(type: Type): ComponentType<Views[Type]> | undefined {
    return this.#views[type];
  }
}
