/**
 * Returns a loader that runs `load` once and shares its promise between all callers. After a failure the next call
 * loads again. `isComplete` recognises a result that counts as a failure without having thrown.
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
