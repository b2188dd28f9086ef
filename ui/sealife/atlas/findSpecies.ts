import * as v from 'valibot';
import type { Box } from '../../../common/sphere';
import type { Told } from '../../core/i18n/texts';
import type { Answer } from '../../core/net/answer';
import { ask, type Settled } from '../../core/net/ask';
import { obisGeometries } from '../obisArea';
import type { AtlasScope } from './atlasScope';
import { atlas as texts } from './atlasTexts';
import { faoAreaAt } from './faoAreas';
import { atlasBox, Checklist, joinSpecies, type MarineSpecies, Occurrences, widenAtlasBox } from './species';

/** The World Register’s number of the animals: without it microbes fill the list. */
const ANIMALS = 2;
/** Families and genera stand among them. */
const ASKED = 200;
const MOST = 80;
const FEW = 3;

type Joined<T> = Extract<Answer<T>, { phase: 'ready' }> | Extract<Settled<T>, { phase: 'failed' }>;

/** The answers for both sides of 180° as one, which is as old as the older. */
function join<T, U>(answers: readonly Settled<T>[], of: (values: readonly T[]) => U): Joined<U> {
  const failure = answers.find((answer) => answer.phase === 'failed');
  if (failure) return failure;
  const ready = answers.filter((answer) => answer.phase === 'ready');
  return {
    phase: 'ready',
    value: of(ready.map(({ value }) => value)),
    fetchedAt: Math.min(...ready.map(({ fetchedAt }) => fetchedAt)),
    isOld: ready.some(({ isOld }) => isOld),
  };
}

async function fetchObisChecklist(box: Box, maxDepthM: number | null, signal: AbortSignal) {
  const depth = maxDepthM === null ? '' : `&enddepth=${maxDepthM}`;
  const answers = await Promise.all(
    obisGeometries(atlasBox(box)).map((area) =>
      ask(
        'obis',
        `/checklist?geometry=${encodeURIComponent(area)}&taxonid=${ANIMALS}&size=${ASKED}${depth}`,
        Checklist,
        { signal, waitForNew: true },
      ),
    ),
  );
  return join(answers, (lists) => joinSpecies(lists.map(({ species }) => species)).slice(0, MOST));
}

export interface SpeciesFound {
  species: readonly MarineSpecies[];
  /** What was searched in place of the area itself. */
  widenedTo: Told | null;
}

/** The animals recorded in an area, the most recorded first. Where there are hardly any, a larger one is searched. */
export async function fetchOccurrencesForScope(
  scope: AtlasScope,
  maxDepthM: number | null,
  signal: AbortSignal,
): Promise<Joined<SpeciesFound>> {
  const look = (box: Box) => fetchObisChecklist(box, maxDepthM, signal);
  let found = await look(scope.box);
  let widenedTo: Told | null = null;
  const widen = async (box: Box, label: Told) => {
    const wider = await look(box);
    if (found.phase !== 'ready') return;
    // An empty area whose surroundings didn't answer isn't an empty sea.
    const least = wider.phase === 'ready' ? wider.value.length : 1;
    if (least <= found.value.length) return;
    found = wider;
    widenedTo = label;
  };
  const isPoor = () => found.phase === 'ready' && found.value.length < FEW && !scope.isFao;
  if (isPoor()) await widen(widenAtlasBox(scope.box, 3), { text: texts.wider });
  const { south, north, west, east } = scope.box;
  const area = faoAreaAt((south + north) / 2, (west + east) / 2);
  if (isPoor() && area) await widen(area, `FAO ${area.code}`);
  if (found.phase !== 'ready') return found;
  return { ...found, value: { species: found.value, widenedTo } };
}

export async function fetchObisOccurrences(aphiaID: number, box: Box, size: number, signal: AbortSignal) {
  const answers = await Promise.all(
    obisGeometries(atlasBox(box)).map((area) =>
      ask(
        'obis',
        `/occurrence?taxonid=${aphiaID}&geometry=${encodeURIComponent(area)}&size=${size}`,
        Occurrences,
        { signal, waitForNew: true },
      ),
    ),
  );
  return join(answers, (lists) => lists.flatMap(({ occurrences }) => occurrences));
}

export interface CommonNames {
  en?: string | undefined;
  fr?: string | undefined;
}

/** Without any common name the answer is empty. */
const Vernaculars = v.pipe(
  v.nullable(v.array(v.object({ vernacular: v.string(), language_code: v.nullable(v.string()) }))),
  v.transform((names): CommonNames => {
    const pick = (code: string) => names?.find(({ language_code }) => language_code === code)?.vernacular;
    return { en: pick('eng'), fr: pick('fra') };
  }),
);

export async function fetchWormsVernaculars(aphiaID: number, signal: AbortSignal): Promise<CommonNames> {
  const path = `/AphiaVernacularsByAphiaID/${aphiaID}`;
  const answer = await ask('worms', path, Vernaculars, { signal, isLowPriority: true });
  return answer.phase === 'ready' ? answer.value : {};
}
