import { type ComponentType, lazy } from 'react';

type Loaders<Views> = { [Type in keyof Views]?: () => Promise<ComponentType<Views[Type]>> };

/**
 * Views that other areas own, loaded when they are first shown. The app root registers them, so that
 * the kit imports no screen.
 */
export class LazyViews<Views extends object> {
  private readonly views: { [Type in keyof Views]?: ComponentType<Views[Type]> } = {};

  register(loaders: Loaders<Views>) {
    for (const type of Object.keys(loaders) as (keyof Views)[]) this.set(type, loaders[type]);
  }

  get<Type extends keyof Views>(type: Type): ComponentType<Views[Type]> | undefined {
    return this.views[type];
  }

  private set<Type extends keyof Views>(type: Type, load: Loaders<Views>[Type]) {
    if (!load) return;
    const loadView = async () => {
      try {
        return { default: (await load()) as ComponentType<object> };
      } catch (error) {
        // React keeps a failed load for good; the next opening shall try again.
        this.set(type, load);
        throw error;
      }
    };
    this.views[type] = lazy(loadView) as unknown as ComponentType<Views[Type]>;
  }
}
