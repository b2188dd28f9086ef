import { useEffect, useState } from 'react';
import { asyncEffect } from '../../core/asyncEffect';
import type { Answer } from '../../core/net/answer';
import type { AtlasScope } from './atlasScope';
import {
  type CommonNames,
  fetchOccurrencesForScope,
  fetchWormsVernaculars,
  type SpeciesFound,
} from './findSpecies';

/** Number of species whose common names are loaded, each by a request. While the sailor searches, all names are loaded. */
const MAX_NAMED = 25;

/** Loads the animals of an area and their common names. The last list stays until the next one has loaded. */
export function useSpeciesList(scope: AtlasScope | null, maxDepthM: number | null, isSearching: boolean) {
  const [answer, setAnswer] = useState<Answer<SpeciesFound>>({ phase: 'loading' });
  const [names, setNames] = useState<Readonly<Record<number, CommonNames>>>({});
  const [isBusy, setBusy] = useState(false);
  const [isNaming, setNaming] = useState(false);
  const [attempt, setAttempt] = useState(0);
  const requestKey = scope && JSON.stringify([scope.box, scope.isFao, maxDepthM]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: `requestKey` stands for the scope and the depth; a retry asks again
  useEffect(() => {
    if (!scope) return;
    setBusy(true);
    return asyncEffect(async (signal) => {
      const list = await fetchOccurrencesForScope(scope, maxDepthM, signal);
      signal.throwIfAborted();
      setAnswer(list);
      setBusy(false);
    });
  }, [requestKey, attempt]);

  const species = answer.phase === 'ready' ? answer.value.species : null;
  useEffect(() => {
    if (!species) return;
    setNaming(true);
    return asyncEffect(async (signal) => {
      await Promise.all(
        species.slice(0, isSearching ? undefined : MAX_NAMED).map(async ({ aphiaID }) => {
          const commonNames = await fetchWormsVernaculars(aphiaID, signal);
          setNames((before) => ({ ...before, [aphiaID]: commonNames }));
        }),
      );
      setNaming(false);
    });
  }, [species, isSearching]);
  return { answer, names, isBusy, isNaming, retry: () => setAttempt((count) => count + 1) };
}
