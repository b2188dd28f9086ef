import { useEffect, useState } from 'react';
import type { Answer } from '../../core/net/answer';
import type { AtlasScope } from './atlasScope';
import {
  type CommonNames,
  fetchOccurrencesForScope,
  fetchWormsVernaculars,
  type SpeciesFound,
} from './findSpecies';

const NAMED = 25;

/** The animals of an area with their common names. The last list stays until the next one is there. */
export function useSpeciesList(scope: AtlasScope | null, maxDepthM: number | null) {
  const [answer, setAnswer] = useState<Answer<SpeciesFound>>({ phase: 'loading' });
  const [names, setNames] = useState<Readonly<Record<number, CommonNames>>>({});
  const [isBusy, setBusy] = useState(false);
  const [round, setRound] = useState(0);
  const question = scope && JSON.stringify([scope.box, scope.isFao, maxDepthM]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the question names the scope; another round asks again
  useEffect(() => {
    if (!scope) return;
    const ended = new AbortController();
    const { signal } = ended;
    setBusy(true);
    const load = async () => {
      const found = await fetchOccurrencesForScope(scope, maxDepthM, signal);
      signal.throwIfAborted();
      setAnswer(found);
      setBusy(false);
      if (found.phase !== 'ready') return;
      await Promise.all(
        found.value.species.slice(0, NAMED).map(async ({ aphiaID }) => {
          const known = await fetchWormsVernaculars(aphiaID, signal);
          setNames((all) => ({ ...all, [aphiaID]: known }));
        }),
      );
    };
    load().catch((error) => signal.aborted || console.error(error));
    return () => ended.abort();
  }, [question, round]);
  return { answer, names, isBusy, retry: () => setRound((count) => count + 1) };
}
