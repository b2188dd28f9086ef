import * as v from 'valibot';
import type { Box } from '../../../common/sphere';
import type { Message } from '../../core/i18n/texts';
import type { Answer } from '../../core/net/answer';
import { ask, type Settled } from '../../core/net/ask';
import { obisGeometries } from '../obisArea';
import type { AtlasScope } from './atlasScope';
import { atlas as texts } from './atlasTexts';
import { faoAreaAt } from './faoAreas';
import { atlasBox, Checklist, joinSpecies, type MarineSpecies, Occurrences, widenAtlasBox } from './species';

/** Taxon id of the animals in the World Register of Marine Species. Without it the list would be full of microbes. */
const ANIMALS = 2;
/** More than `MAX_SPECIES`, as the response also has families and genera, which are left out. */
const REQUEST_SIZE = 200;
const MAX_SPECIES = 80;
/** Minimum number of species to find. If an area has fewer, a wider one is searched. */
const MIN_SPECIES = 3;

/** The result of several requests: ready if all succeeded, else the first failure. */
type Joined<T> = Extract<Answer<T>, { phase: 'ready' }> | Extract<Settled<T>, { phase: 'failed' }>;

/** Joins the load results for the areas on both sides of 180°. The age is that of the older one. */
function joinAnswers<T, U>(answers: readonly Settled<T>[], join: (values: readonly T[]) => U): Joined<U> {
  const failure = answers.find((answer) => answer.phase === 'failed');
  if (failure) return failure;
  const ready = answers.filter((answer) => answer.phase === 'ready');
  return {
    phase: 'ready',
    value: join(ready.map(({ value }) => value)),
    fetchedAt: Math.min(...ready.map(({ fetchedAt }) => fetchedAt)),
    isOld: ready.some(({ isOld }) => isOld),
  };
}

/** The species recorded in a box, from OBIS, the database of marine life. */
async function fetchObisChecklist(box: Box, maxDepthM: number | null, signal: AbortSignal) {
  const depth = maxDepthM === null ? '' : `&enddepth=${maxDepthM}`;
  const answers = await Promise.all(
    obisGeometries(atlasBox(box)).map((area) =>
      ask(
        'obis',
        `/checklist?geometry=${encodeURIComponent(area)}&taxonid=${ANIMALS}&size=${REQUEST_SIZE}${depth}`,
        Checklist,
        { signal, waitForNew: true },
      ),
    ),
  );
  return joinAnswers(answers, (lists) =>
    joinSpecies(lists.map(({ species }) => species)).slice(0, MAX_SPECIES),
  );
}

export interface SpeciesFound {
  species: readonly MarineSpecies[];
  /** Name of the larger area that was searched instead. */
  widenedTo: Message | null;
}

/** The animals recorded in an area, the most recorded first. If there are hardly any, a larger area is searched. */
export async function fetchOccurrencesForScope(
  scope: AtlasScope,
  maxDepthM: number | null,
  signal: AbortSignal,
): Promise<Joined<SpeciesFound>> {
  const fetchList = (box: Box) => fetchObisChecklist(box, maxDepthM, signal);
  let best = await fetchList(scope.box);
  let widenedTo: Message | null = null;
  const widen = async (box: Box, label: Message) => {
    const wider = await fetchList(box);
    if (best.phase !== 'ready') return;
    // If the request for the wider area fails, the failure replaces an empty list, which would look like an empty sea.
    const speciesCount = wider.phase === 'ready' ? wider.value.length : 1;
    if (speciesCount <= best.value.length) return;
    best = wider;
    widenedTo = label;
  };
  const isPoor = () => best.phase === 'ready' && best.value.length < MIN_SPECIES && !scope.isFao;
  if (isPoor()) await widen(widenAtlasBox(scope.box, 3), { text: texts.wider });
  const { south, north, west, east } = scope.box;
  const area = faoAreaAt((south + north) / 2, (west + east) / 2);
  if (isPoor() && area) await widen(area, `FAO ${area.code}`);
  if (best.phase !== 'ready') return best;
  return { ...best, value: { species: best.value, widenedTo } };
}

/** The records of a species in an area. */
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
  return joinAnswers(answers, (lists) => lists.flatMap(({ occurrences }) => occurrences));
}

export interface CommonNames {
  en?: string | undefined;
  fr?: string | undefined;
}

/** English and French names. The service returns null when it has none. */
const Vernaculars = v.pipe(
  v.nullable(v.array(v.object({ vernacular: v.string(), language_code: v.nullable(v.string()) }))),
  v.transform((names): CommonNames => {
    const pick = (code: string) => names?.find(({ language_code }) => language_code === code)?.vernacular;
    return { en: pick('eng'), fr: pick('fra') };
  }),
);

/** The common names of a species, from WoRMS, the World Register of Marine Species. */
export async function fetchWormsVernaculars(aphiaID: number, signal: AbortSignal): Promise<CommonNames> {
  const path = `/AphiaVernacularsByAphiaID/${aphiaID}`;
  const answer = await ask('worms', path, Vernaculars, { signal, isLowPriority: true });
  return answer.phase === 'ready' ? answer.value : {};
}
