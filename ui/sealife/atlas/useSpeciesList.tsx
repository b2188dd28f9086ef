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

/** Common names are requested for the first species only, as each is a request. */
const MAX_NAMED = 25;

/** Loads the animals of an area and their common names. The last list stays until the next one has loaded. */
export function useSpeciesList(scope: AtlasScope | null, maxDepthM: number | null) {
  const [answer, setAnswer] = useState<Answer<SpeciesFound>>({ phase: 'loading' });
  const [names, setNames] = useState<Readonly<Record<number, CommonNames>>>({});
  const [isBusy, setBusy] = useState(false);
  const [attempt, setAttempt] = useState(0);
  const question = scope && JSON.stringify([scope.box, scope.isFao, maxDepthM]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: `question` stands for the scope and the depth; a retry asks again
  useEffect(() => {
    if (!scope) return;
    setBusy(true);
    return asyncEffect(async (signal) => {
      const list = await fetchOccurrencesForScope(scope, maxDepthM, signal);
      signal.throwIfAborted();
      setAnswer(list);
      setBusy(false);
      if (list.phase !== 'ready') return;
      await Promise.all(
        list.value.species.slice(0, MAX_NAMED).map(async ({ aphiaID }) => {
          const commonNames = await fetchWormsVernaculars(aphiaID, signal);
          setNames((before) => ({ ...before, [aphiaID]: commonNames }));
        }),
      );
    });
  }, [question, attempt]);
  return { answer, names, isBusy, retry: () => setAttempt((count) => count + 1) };
}
