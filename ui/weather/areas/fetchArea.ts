import { isLand } from '../../../common/land/landTest';
import { PAST_DAYS } from '../../../common/pointForecastRequests';
import { type Box, foldLongitude, type LatLng } from '../../../common/sphere';
import { DAY_MS } from '../../../common/utcTime';
import { errorMessage, TextError } from '../../core/i18n/textError';
import { defineTexts, type Message } from '../../core/i18n/texts';
import { fetchManyPoints, type ManyPointsProgress, type PointSeries } from '../../core/net/manyPoints';
import { ensureLandLoaded } from '../../geo/land/loadLand';
import { nodesOf } from '../passage/lattice';
import { AIR_SERIES, columnsOfArea, type ForecastArea, gridOfColumns, SEA_SERIES } from './forecastArea';
import { type ColumnOf, columnsOfSeries } from './hourlyColumns';
import { planArea } from './planArea';

export const areaTexts = defineTexts({
  noSea: ['There is no sea in this area.', 'Il n’y a pas de mer dans cette zone.'],
  noWind: [
    'The forecast service has no wind for this area.',
    'Le service de prévision n’a pas de vent pour cette zone.',
  ],
  noWaves: [
    'The forecast service has no waves for this area.',
    'Le service de prévision n’a pas de vagues pour cette zone.',
  ],
  seaToCome: ['The waves have not been fetched yet.', 'Les vagues n’ont pas encore été chargées.'],
});

/** The marine service forecasts fewer days than the weather service. */
const MAX_MARINE_DAYS = 8;

export interface FetchAreaOptions {
  signal?: AbortSignal;
  onProgress?: (progress: ManyPointsProgress) => void;
  /** Called with the forecast without waves, while these are still being fetched. */
  onWind?: (area: ForecastArea) => void;
}

/** The cached areas whose forecast is fresh. Without waves the air alone is. */
export interface FreshAreas {
  air: readonly ForecastArea[];
  sea: readonly ForecastArea[];
}

/** One part of the forecast, as far as it is cached. */
interface CachedPart {
  /** The columns of each place, which are series of hourly values; null if no cached area has it. */
  columns: readonly (ColumnOf | null)[];
  /** The places to fetch. */
  missing: readonly LatLng[];
  usedAreas: readonly ForecastArea[];
}

function lookUpCached(
  places: readonly LatLng[],
  cachedAreas: readonly ForecastArea[],
  startMs: number,
): CachedPart {
  const usedAreas = new Set<ForecastArea>();
  const columns = places.map((place): ColumnOf | null => {
    for (const area of cachedAreas) {
      const columnOf = columnsOfArea(area, place, startMs);
      if (!columnOf) continue;
      usedAreas.add(area);
      return columnOf;
    }
    return null;
  });
  const missing = places
    .filter((_, i) => !columns[i])
    .map(({ lat, lng }) => ({ lat, lng: foldLongitude(lng) }));
  return { columns, missing, usedAreas: [...usedAreas] };
}

/** Joins the cached columns with the forecasts fetched for the missing places. */
function joinColumns(
  { columns }: CachedPart,
  fetched: readonly PointSeries[],
  names: typeof AIR_SERIES | typeof SEA_SERIES,
  startMs: number,
): ColumnOf[] {
  let next = 0;
  return columns.map((cachedColumn) => cachedColumn ?? columnsOfSeries(fetched[next++], names, startMs));
}

/**
 * Fetches the forecast of an area for some days from today on. What the cached areas have of it isn't requested again. Throws a
 * `TextError` if there is no sea in the area or the service has no wind for it. If only the request for the waves fails, `seaProblem`
 * says why.
 */
export async function fetchArea(
  box: Box,
  days: number,
  freshAreas: FreshAreas,
  { signal, onProgress, onWind }: FetchAreaOptions = {},
): Promise<ForecastArea> {
  await ensureLandLoaded();
  const plan = planArea(box, isLand);
  if (plan.atSea.length === 0) throw new TextError(areaTexts.noSea);

  const startMs = (Math.floor(Date.now() / DAY_MS) - PAST_DAYS) * DAY_MS;
  const nodes = nodesOf(plan.lattice);
  const places = plan.atSea.map((node) => nodes[node] as LatLng);
  const air = lookUpCached(places, freshAreas.air, startMs);
  const sea = lookUpCached(places, freshAreas.sea, startMs);
  const usedAreas = [...air.usedAreas, ...sea.usedAreas];

  const assemble = async (airs: PointSeries[], seas: PointSeries[], seaProblem: Message | null) => {
    const seaColumns = joinColumns(sea, seas, SEA_SERIES, startMs);
    const columns = joinColumns(air, airs, AIR_SERIES, startMs).map(
      (airColumn, i): ColumnOf =>
        (field) =>
          field in AIR_SERIES ? airColumn(field) : (seaColumns[i]?.(field) ?? null),
    );
    const newGrid = await gridOfColumns(plan, columns, startMs, (days + PAST_DAYS) * 24);
    // Whether some hours were missing and are interpolated.
    const isBridged = newGrid.isBridged || usedAreas.some((area) => area.grid.isBridged);
    const grid = isBridged ? { ...newGrid, isBridged } : newGrid;
    // A service with a fault can return series without any value. They must not replace an earlier forecast.
    if (!grid.series.windSpeed) throw new TextError(areaTexts.noWind);
    const fetchedAt = Math.min(...[...airs, ...usedAreas].map((source) => source.fetchedAt));
    return { box, grid, atSea: plan.atSea, fetchedAt, seaProblem };
  };

  /** Two requests make one progress bar: the air is its first half, the sea its second. */
  const reportHalf = (half: 0 | 1) => (progress: ManyPointsProgress) =>
    onProgress?.({ ...progress, done: half * progress.total + progress.done, total: 2 * progress.total });
  const airRequest = { weather: Object.values(AIR_SERIES), days, pastDays: PAST_DAYS };
  const airs = await fetchManyPoints(air.missing, airRequest, signal, reportHalf(0));
  if (onWind && airs.length > 0) onWind(await assemble(airs, [], { text: areaTexts.seaToCome }));

  const seaDays = Math.min(days, MAX_MARINE_DAYS);
  const seaRequest = { marine: Object.values(SEA_SERIES), days: seaDays, pastDays: PAST_DAYS };
  try {
    const seas = await fetchManyPoints(sea.missing, seaRequest, signal, reportHalf(1));
    return await assemble(airs, seas, null);
  } catch (error) {
    signal?.throwIfAborted();
    return assemble(airs, [], errorMessage(error));
  }
}
