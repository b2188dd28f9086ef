import { type ComponentType, lazy, type ReactNode, Suspense, useState } from 'react';

/** The code of a view could not be loaded. The boundary round it retries. */
export class ViewNotLoaded extends Error {
  readonly load: () => Promise<unknown>;

  constructor(load: () => Promise<unknown>, cause: unknown) {
    super('The view could not be loaded', { cause });
    this.load = load;
  }
}

/**
 * A view whose code is fetched when it is first shown, so that the window opens fast. The interceptor keeps
 * all of the program's files, so it is there without a network too. `waiting` stands in its place meanwhile.
 */
export function lazyView<Props extends object>(
  load: () => Promise<ComponentType<Props>>,
  waiting: ReactNode = null,
): ComponentType<Props> {
  const asked = () =>
    lazy(async () => {
      try {
        return { default: await load() };
      } catch (error) {
        View = asked(); // React caches a failure for good: the next mount needs a new `lazy`
        throw new ViewNotLoaded(load, error);
      }
    });
  let View = asked();
  return (props) => {
    const [Shown] = useState(() => View);
    return (
      <Suspense fallback={waiting}>
        <Shown {...props} />
      </Suspense>
    );
  };
}
