import { type ComponentType, lazy, type ReactNode, Suspense, useState } from 'react';

/** Thrown when the code of a view could not be loaded. The `Boundary` round it retries with `load`. */
export class ViewNotLoaded extends Error {
  readonly load: () => Promise<unknown>;

  constructor(load: () => Promise<unknown>, cause: unknown) {
    super('The view could not be loaded', { cause });
    this.load = load;
  }
}

/**
 * A component whose code is loaded when it is first shown, so that the window opens fast. Works offline too, because
 * the service worker caches all of the program's files. `waiting` is shown while it loads.
 */
export function lazyView<Props extends object>(
  load: () => Promise<ComponentType<Props>>,
  waiting: ReactNode = null,
): ComponentType<Props> {
  const createLazy = () =>
    lazy(async () => {
      try {
        return { default: await load() };
      } catch (error) {
        View = createLazy(); // React caches a failure for good: the next mount needs a new `lazy`
        throw new ViewNotLoaded(load, error);
      }
    });
  let View = createLazy();
  return (props) => {
    const [MountedView] = useState(() => View);
    return (
      <Suspense fallback={waiting}>
        <MountedView {...props} />
      </Suspense>
    );
  };
}
