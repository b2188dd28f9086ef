import { isLand } from '../../../common/land/landTest';
import { type Box, foldLongitude, type LatLng } from '../../../common/sphere';
import { DAY_MS } from '../../../common/utcTime';
import { TextError, toldBy } from '../../core/i18n/textError';
import { defineTexts, type Told } from '../../core/i18n/texts';
import { fetchManyPoints, type ManyPointsProgress, type PointSeries } from '../../core/net/manyPoints';
import { ensureLandLoaded } from '../../geo/land/loadLand';
import { nodesOf } from '../passage/lattice';
import {
  AIR_SERIES,
  type ColumnOf,
  columnsOfAnswers,
  columnsOfArea,
  type ForecastArea,
  gridOfColumns,
  SEA_SERIES,
} from './forecastArea';
import { planArea } from './planArea';

export const areaTexts = defineTexts({
  noSea: ['There is no sea in this area.', "Il n'y a pas de mer dans cette zone."],
  noWind: [
    'The forecast service has no wind for this area.',
    "Le service de prévision n'a pas de vent pour cette zone.",
  ],
  noWaves: [
    'The forecast service has no waves for this area.',
    "Le service de prévision n'a pas de vagues pour cette zone.",
  ],
  seaToCome: ['The waves have not been fetched yet.', "Les vagues n'ont pas encore été chargées."],
});

/** The marine service's own forecast is shorter. */
const MOST_MARINE_DAYS = 8;
/** The day before tells how the pressure came to be. */
const PAST_DAYS = 1;

export interface FetchAreaOptions {
  signal?: AbortSignal;
  onProgress?: (progress: ManyPointsProgress) => void;
  /** Called when the wind is there and the sea still on its way. */
  onWind?: (area: ForecastArea) => void;
}

/**
 * Fetches the forecast of an area for so many days from today on. Places that one of the `known` areas has aren't asked
 * for again. Throws with a text for the sailor when there is no wind; without a sea the area says why.
 */
export async function fetchArea(
  box: Box,
  days: number,
  known: readonly ForecastArea[],
  { signal, onProgress, onWind }: FetchAreaOptions = {},
): Promise<ForecastArea> {
  await ensureLandLoaded();
  const plan = planArea(box, isLand);
  if (plan.atSea.length === 0) throw new TextError(areaTexts.noSea);

  const startMs = (Math.floor(Date.now() / DAY_MS) - PAST_DAYS) * DAY_MS;
  const all = nodesOf(plan.lattice);
  const reused = new Set<ForecastArea>();
  const atHand = plan.atSea.map((node): ColumnOf | null => {
    for (const area of known) {
      const columns = columnsOfArea(area, all[node] as LatLng, startMs);
      if (columns) reused.add(area);
      if (columns) return columns;
    }
    return null;
  });
  const points = plan.atSea.flatMap((node, i) => {
    const { lat, lng } = all[node] as LatLng;
    return atHand[i] ? [] : [{ lat, lng: foldLongitude(lng) }];
  });

  const areaOf = async (airs: PointSeries[], seas: PointSeries[], seaProblem: Told | null) => {
    let next = 0;
    const columns = atHand.map((columnOf) => {
      if (columnOf) return columnOf;
      const found = columnsOfAnswers(airs[next] as PointSeries, seas[next], startMs);
      next++;
      return found;
    });
    const fetchedAt = Math.min(...airs.map((air) => air.fetchedAt), ...[...reused].map((a) => a.fetchedAt));
    const laid = await gridOfColumns(plan, columns, startMs, (days + PAST_DAYS) * 24);
    const isBridged = laid.isBridged || [...reused].some((area) => area.grid.isBridged);
    const grid = isBridged ? { ...laid, isBridged } : laid;
    // A service in trouble can answer with gaps alone. They must not take the place of an earlier forecast.
    if (!grid.series.windSpeed) throw new TextError(areaTexts.noWind);
    return { box, grid, atSea: plan.atSea, fetchedAt, seaProblem };
  };
  if (points.length === 0) return areaOf([], [], null);

  const report = (half: number) => (progress: ManyPointsProgress) =>
    onProgress?.({ ...progress, done: half * progress.total + progress.done, total: 2 * progress.total });
  const air = { weather: Object.values(AIR_SERIES), days, pastDays: PAST_DAYS };
  const airs = await fetchManyPoints(points, air, signal, report(0));
  if (onWind) onWind(await areaOf(airs, [], { text: areaTexts.seaToCome }));
  const sea = {
    marine: Object.values(SEA_SERIES),
    days: Math.min(days, MOST_MARINE_DAYS),
    pastDays: PAST_DAYS,
  };
  try {
    return await areaOf(airs, await fetchManyPoints(points, sea, signal, report(1)), null);
  } catch (error) {
    signal?.throwIfAborted();
    return areaOf(airs, [], toldBy(error));
  }
}
