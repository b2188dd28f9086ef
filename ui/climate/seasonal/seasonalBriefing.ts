/*
 * Turns a seasonal forecast along a route into a request for a language model to write a briefing.
 * `seasonalRequest` first builds the text table, which also counts the unknown cells, then adds
 * instructions that explain how to read that table. The table is in English for either language,
 * while the instructions and the introduction follow the language. Terciles appear only for places
 * that have odds, and the instructions change with them. Month arguments are indices into the
 * forecast, not month numbers.
 */
import type { LatLng } from '../../../common/sphere';
import type { ContentLanguage } from '../../core/i18n/language';
import type { LlmChatRequest } from '../../core/net/languageModel';
import type { SeasonalForecast, SeasonalPlace, SeasonalVariable } from './seasonal';

/**
 * The coordinates are the waypoint's own and are printed in its row, whereas the values in that
 * row come from `place`.
 */
export interface SeasonalWaypoint extends LatLng {
  /**
   * An empty name is printed as "WP".
   */
  name: string;
  /** The forecast's place nearest to the waypoint, if any. */
  place: SeasonalPlace | null;
}

/**
 * `matrix` heads the table in either language. `phrase` goes into the instructions, English first
 * and French second, an order on which `systemPrompt` relies.
 */
const VARIABLES: Readonly<Record<SeasonalVariable, { matrix: string; phrase: readonly [string, string] }>> = {
  wind: { matrix: 'wind10m anomaly (kts)', phrase: ['the 10 m wind', 'le vent à 10 m'] },
  sst: {
    matrix: 'SST anomaly (°C)',
    phrase: ['the sea surface temperature', 'la température de surface de la mer'],
  },
  mslp: {
    matrix: 'MSLP anomaly (hPa)',
    phrase: ['the mean sea level pressure', 'la pression moyenne au niveau de la mer'],
  },
};

/**
 * Both versions of the instructions quote these words, so a change here must be made there too.
 */
const TERCILES: Readonly<Record<number, string>> = { [-1]: 'BELOW', 0: 'NORMAL', 1: 'ABOVE' };

/** Formats a month, numbered from January of year 0: "2027-01". */
const label = (month: number) => `${Math.floor(month / 12)}-${String((month % 12) + 1).padStart(2, '0')}`;

/**
 * `letters` holds the positive side first, and zero counts as positive: -33.86 with "NS" gives
 * "33.9°S".
 */
const degrees = (value: number, letters: string) =>
  `${Math.abs(value).toFixed(1)}°${letters.charAt(value >= 0 ? 0 : 1)}`;

/**
 * The forecast along a route as a text table: a line for each waypoint, a column for each month. `months` are indices
 * into the forecast. `missing` counts the unknown cells.
 */
export function buildSeasonalMatrixTable(
  forecast: SeasonalForecast,
  months: readonly number[],
  waypoints: readonly SeasonalWaypoint[],
): { table: string; missing: number } {
  let missing = 0;
  const cell = (place: SeasonalPlace | null, month: number) => {
    // A waypoint without a place, a month beyond the list and an unknown value all end up as null.
    // An anomaly of 0 is a value and is printed.
    const anomaly = place?.anomalies[month] ?? null;
    if (anomaly === null) {
      missing++;
      return '—';
    }
    // Negative numbers bring their own sign, so only the plus is added.
    const text = `${anomaly > 0 ? '+' : ''}${anomaly.toFixed(1)}`;
    const odds = place?.odds?.[month];
    // Tercile 1 with probability 0.6 and anomaly 4 gives "ABOVE 60% (+4.0)".
    return odds ? `${TERCILES[odds.tercile]} ${Math.round(100 * odds.probability)}% (${text})` : text;
  };
  // Header and rows go through the same `months` in the same order, which keeps the columns
  // matched. Month 24324 is printed as "2027-01".
  const header = ['Waypoint', ...months.map((month) => label(forecast.months[month] ?? 0))].join(' | ');
  const rows = waypoints.map(({ name, lat, lng, place }) =>
    [
      `${name || 'WP'} ${degrees(lat, 'NS')} ${degrees(lng, 'EW')}`,
      ...months.map((month) => cell(place, month)),
    ].join(' | '),
  );
  // The line under the header is the header with everything but the bars turned into dashes. An
  // empty climatology is left out, brackets included.
  const lines = [
    `Variable: ${VARIABLES[forecast.variable].matrix}`,
    `Issue: ${label(forecast.issue)}${forecast.climatology ? ` (climatology ${forecast.climatology})` : ''}`,
    '',
    header,
    header.replace(/[^|]/g, '-'),
    ...rows,
  ];
  // The count is complete only here, because `cell` raises it while the rows are built.
  return { table: lines.join('\n'), missing };
}

/**
 * `hasOdds` switches two passages: what a cell contains, and how to judge a share of the ensemble.
 * Without odds the model would otherwise be told about percentages that the table lacks.
 */
function systemPrompt(language: ContentLanguage, variable: SeasonalVariable, hasOdds: boolean): string {
  const phrase = VARIABLES[variable].phrase[language === 'fr' ? 1 : 0];
  // The French and English texts ask for the same four points, so they need to change together.
  // Both explain the "—" that the table prints for an unknown cell.
  if (language === 'fr')
    return `Tu es spécialiste de la prévision saisonnière marine.
Tu reçois une matrice de waypoints par mois pour ${phrase}, d’après ECMWF SEAS5. Chaque case donne ${
      hasOdds
        ? 'le tercile dominant (ABOVE / NORMAL / BELOW), la part des membres de l’ensemble dans ce tercile, et l’anomalie'
        : 'l’anomalie attendue'
    } par rapport à la normale du mois.
Écris un briefing de 4 à 6 phrases, dans cet ordre : (1) la tendance générale le long de la route, mois par mois ; (2) où les waypoints concordent et où ils divergent${
      hasOdds ? ' (55 % ou plus est un signal fort, 35 à 45 % presque aucun)' : ''
    } ; (3) ce que cela change pour un skipper : fenêtres favorables, périodes à éviter, alizés renforcés, hautes pressions ou calmes ; (4) les limites : peu fiable au-delà de deux à trois mois, et une tendance de régime, pas une prévision.
N’emploie que ces données. Une case « — » est inconnue, pas normale. Mots d’action en **gras**. Concret, jamais générique.`;
  return `You are a specialist of maritime seasonal forecasting.
You get a matrix of waypoints by months for ${phrase}, from ECMWF SEAS5. Each cell gives ${
    hasOdds
      ? 'the dominant tercile (ABOVE / NORMAL / BELOW), the share of the ensemble’s members in it, and the anomaly'
      : 'the expected anomaly'
  } against what is normal for the month.
Write a briefing of 4 to 6 sentences, in this order: (1) the general trend along the route, month by month; (2) where the waypoints agree and where they diverge${
    hasOdds ? ' (55 % or more is a strong signal, 35 to 45 % hardly one)' : ''
  }; (3) what it means for a skipper: favourable windows, periods to avoid, stronger trade winds, blocking highs or calms; (4) the limits: little skill beyond two to three months, and a tendency of regimes, no deterministic forecast.
Use only these data. A cell "—" is unknown, not normal. Action words in **bold**. Operational, never generic.`;
}

/** The request to the language model for a briefing on the months along the route. */
export function seasonalRequest(
  forecast: SeasonalForecast,
  months: readonly number[],
  waypoints: readonly SeasonalWaypoint[],
  language: ContentLanguage,
): LlmChatRequest {
  // A waypoint without a place counts once for each month, so with three months it adds 3 to
  // `missing`.
  const { table, missing } = buildSeasonalMatrixTable(forecast, months, waypoints);
  const count = waypoints.length;
  const [intro, note] =
    language === 'fr'
      ? [
          `Voici la matrice SEAS5 sur les ${count} points représentatifs de la route :`,
          `(${missing} cellules manquantes — points hors couverture du modèle ou sur continent pour SST.)`,
        ]
      : [
          `Here is the SEAS5 matrix across ${count} representative route points:`,
          `(${missing} missing cells — points outside model coverage or on land for SST.)`,
        ];
  // One place with odds is enough for the longer instructions, even if other rows show plain
  // anomalies. The note on missing cells follows the table only when there are some.
  return {
    systemPrompt: systemPrompt(
      language,
      forecast.variable,
      waypoints.some(({ place }) => place?.odds !== undefined),
    ),
    messages: [{ role: 'user', content: [intro, '', table, ...(missing > 0 ? ['', note] : [])].join('\n') }],
    temperature: 0.4,
    maxTokens: 600,
  };
}
