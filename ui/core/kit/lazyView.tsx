import { type ComponentType, lazy, Suspense } from 'react';

/**
 * A view whose code is fetched when it is first shown, so that the window opens fast. The interceptor keeps
 * all of the program's files, so it is there without a network too.
 */
export function lazyView<Props extends object>(
  load: () => Promise<ComponentType<Props>>,
): ComponentType<Props> {
  const View = lazy(async () => ({ default: await load() }));
  return (props) => (
    <Suspense fallback={null}>
      <View {...props} />
    </Suspense>
  );
}
