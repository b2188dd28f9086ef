/**
 * Returns a loader that runs `load` once and shares its promise between all callers. The next call loads again if `load`
 * failed, or if `isComplete` returns false for its result.
 */
export function loadOnce<T>(
  load: () => Promise<T>,
  isComplete: (result: T) => boolean = () => true,
): () => Promise<T> {
  let loading: Promise<T> | null = null;
  const loadAndCheck = async () => {
    try {
      const result = await load();
      if (!isComplete(result)) loading = null;
      return result;
    } catch (error) {
      loading = null;
      throw error;
    }
  };
  return () => {
    loading ??= loadAndCheck();
    return loading;
  };
}
