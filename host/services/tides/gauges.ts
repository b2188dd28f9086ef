import { near, type Station, stations, stationsById } from '@neaps/tide-database';

/** Cache of `clockIn`, by time zone. */
const clocks = new Map<string, string>();

/** The local time of a zone at a fixed moment, to compare two zones. */
function clockIn(timeZone: string): string {
  const clock = clocks.get(timeZone) ?? new Date('2026-01-01').toLocaleTimeString('en', { timeZone });
  clocks.set(timeZone, clock);
  return clock;
}

/**
 * Whether a secondary port lies in another time zone than its standard port. Its times are then unusable: the tables give them
 * as differences between two local times, and it isn't certain which time zones the two ports had at the time.
 */
export function hasOtherClock({ offsets, current, timezone }: Station): boolean {
  const standard = stationsById.get((offsets ?? current?.offsets)?.reference ?? '');
  return standard !== undefined && clockIn(timezone) !== clockIn(standard.timezone);
}

/**
 * Levels that the charts of these countries count their depths from. The database counts the heights of foreign gauges from the
 * lowest astronomical tide (LAT) instead, which is up to 1.8 m lower. Its American gauges already have the right level.
 */
const CHART_DATUMS: Readonly<Record<string, string>> = {
  MX: 'MLLW',
  AS: 'MLLW',
  MP: 'MLLW',
  SV: 'MLWS',
  CR: 'MLWS',
  PA: 'MLWS',
  GT: 'MLWS',
  EC: 'MLWS',
};

/** The datum of gauges whose chart datum is unknown. */
export const MEAN_LEVEL = 'MSL';

/** The level that a gauge's heights are counted from: chart datum, or mean sea level if that is unknown. */
export function datumOf({ chart_datum = '', country_code, datums }: Station): string {
  const datum = (chart_datum === 'LAT' && CHART_DATUMS[country_code]) || chart_datum;
  return datums && datum in datums ? datum : MEAN_LEVEL;
}

/** Most that a chart's datum lies below the lowest tide; at Oslo it is 0.3 m. */
const MAX_DATUM_BELOW_TIDE_M = 0.5;

/** Whether a station's datum lies far below its own lowest tide: its heights are then too great, by 0.9 m in the South Seas. */
function hasFalseDatum({ datums, chart_datum }: Station): boolean {
  const [lowestTideM, datumM] = [datums?.LAT, datums?.[chart_datum ?? '']];
  return lowestTideM !== undefined && datumM !== undefined && lowestTideM - datumM > MAX_DATUM_BELOW_TIDE_M;
}

/** Whether a tide station can be used: its licence allows it, and its times and heights are certain. */
const isUsableTideStation = (station: Station) =>
  station.kind === 'tide' &&
  station.license.commercial_use &&
  !hasOtherClock(station) &&
  !hasFalseDatum(station);

/** Amplitude of the tide's main lunar constituent (M2). */
const moonTideM = ({ harmonic_constituents, offsets }: Station) =>
  (harmonic_constituents.find(({ name }) => name === 'M2')?.amplitude ?? 0) *
  (offsets?.height?.type === 'ratio' ? (offsets.height.high ?? 1) : 1);

const stationsWithin = ({ latitude, longitude }: Station, maxDistance: number) =>
  near({ latitude, longitude, maxDistance, maxResults: Number.POSITIVE_INFINITY }).flatMap(([other]) =>
    isUsableTideStation(other) ? other : [],
  );

/** Whether a gauge has next to no tide, unlike others close by: it then stands above a lock or a weir. */
const isBehindLock = (station: Station) =>
  stationsWithin(station, 3).some((other) => moonTideM(other) > Math.max(0.3, 10 * moonTideM(station)));

/** Gauges within this distance count as being in the same harbour. */
export const SAME_HARBOUR_KM = 2;
/** Lead in the database's quality score that makes a gauge much better than another. */
const MUCH_BETTER_SCORE = 10;

/** Outside the United States the secondary ports come from old tables, which are less exact than even a poor gauge. */
const isFromOldTable = ({ offsets, country_code }: Station) => offsets !== undefined && country_code !== 'US';

/** Whether the same harbour has a much better gauge. Predictions from an old gauge's short record can be ten minutes off. */
const hasBetterNeighbour = (station: Station) =>
  stationsWithin(station, SAME_HARBOUR_KM).some((other) => {
    if (isFromOldTable(other) !== isFromOldTable(station)) return isFromOldTable(station);
    const gain = (other.quality?.score ?? 0) - (station.quality?.score ?? 0);
    return gain >= MUCH_BETTER_SCORE && !isBehindLock(other);
  });

/** Cache of `gaugesInUse`. Filled at the first request, not at the start, so that the service is ready sooner. */
let usableGauges: Set<Station> | undefined;

/** The gauges that predictions are made for. */
export function gaugesInUse(): ReadonlySet<Station> {
  usableGauges ??= new Set(
    stations.filter(
      (station) => isUsableTideStation(station) && !isBehindLock(station) && !hasBetterNeighbour(station),
    ),
  );
  return usableGauges;
}

/** For these English gauges the id gives the right name. In the database, seven of them have swapped names. */
const NAMED_BY_ID = /^ticon\/(\w+)-\w+-gbr-cco$/;

/** The names of German gauges have lost their umlauts and blanks in the database. */
const GERMAN_NAMES: Readonly<Record<string, string>> = {
  Bhvalterleuchtturm: 'Bremerhaven Alter Leuchtturm',
  Borkumfischerbalje: 'Borkum Fischerbalje',
  Borkumsdstrand: 'Borkum Südstrand',
  Brunsbttelmpm: 'Brunsbüttel',
  Bsum: 'Büsum',
  Dagebll: 'Dagebüll',
  Emdenneueseeschleuse: 'Emden Neue Seeschleuse',
  Emshrn: 'Emshörn',
  Esteinneressperrwerkbp: 'Este Inneres Sperrwerk',
  Glckstadt: 'Glückstadt',
  Helgolandbinnenhafen: 'Helgoland Binnenhafen',
  Helgolandsdhafen: 'Helgoland Südhafen',
  Hrnum: 'Hörnum',
  Listaufsylt: 'List auf Sylt',
  Norderneyriffgat: 'Norderney Riffgat',
  Otterndorfmpm: 'Otterndorf',
  Scharhrn: 'Scharhörn',
  Tnning: 'Tönning',
  Wangeroogenord: 'Wangerooge Nord',
  Wangeroogewest: 'Wangerooge West',
  Whvaltervorhafen: 'Wilhelmshaven Alter Vorhafen',
  Whvneuervorhafen: 'Wilhelmshaven Neuer Vorhafen',
  Wittdn: 'Wittdün',
};

export function gaugeName({ id, name }: Station): string {
  const nameParts = NAMED_BY_ID.exec(id)?.[1]?.split('_');
  const nameById = nameParts?.map((word) => word.charAt(0).toUpperCase() + word.slice(1)).join(' ');
  return nameById ?? GERMAN_NAMES[name] ?? name;
}
