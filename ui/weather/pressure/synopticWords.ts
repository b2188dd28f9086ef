/*
 * Puts the figures of a `SynopticSnapshot` into words, either as a finished markdown summary or as
 * a request to a language model. The summary picks fixed sentences by comparing the figures with
 * the thresholds below. The request joins a system prompt, chosen by language and scale, with a
 * user message that lists the figures in French. Both ways get their line about unknown parts from
 * the same helper, and neither changes the snapshot.
 */
import { compass16 } from '../../../common/compass';
import { foldLongitude, type LatLng } from '../../../common/sphere';
import { formatLatLng, formatLetters, formatNumber } from '../../core/i18n/format';
import type { ContentLanguage } from '../../core/i18n/language';
import { textsIn } from '../../core/i18n/texts';
import { beaufort } from '../../core/i18n/weatherNames';
import type { LlmChatRequest } from '../../core/net/languageModel';
import { nameOfWaypoint } from '../../planning/routes/alongRoute';
import { synopticSummary as texts } from './pressureTexts';
import type { RouteContext, SynopticSnapshot } from './synopticSnapshot';

/**
 * The summary of a pressure chart speaks of "active conditions" above this mean gradient, in hPa per degree, or number of front
 * markers.
 */
const ACTIVE_GRADIENT = 4;
/**
 * Counts markers, which are points on fronts, so one front can add several. Exactly 10 isn't
 * active yet, 11 is.
 */
const ACTIVE_FRONTS = 10;
/** Widest step between two points for an all-clear. With a wider one a gale can be hidden between them. */
const CLOSE_STEP_DEG = 1;

/**
 * Holds for latitude everywhere, but for longitude only at the equator. It is applied to `stepDeg`
 * alone, which is a step of latitude: 0.25° gives 15 NM.
 */
const NM_PER_DEGREE = 60;

/**
 * Keyed by the parts that `unknown` can contain. A new kind of part needs an entry here before it
 * can be named. The key for waves is `sea`.
 */
const PARTS = { wind: texts.windName, gusts: texts.gusts, sea: texts.waves, pressure: texts.pressureName };

/** A line that names the unknown parts; an empty list if there are none. */
function unknownPartsLine({ unknown }: SynopticSnapshot, language: ContentLanguage): string[] {
  const t = textsIn(language);
  const partNames = unknown.map((part) => t(PARTS[part])).join(', ');
  // No parts join to an empty string, which counts as false. The result is a list so that callers
  // can spread it: an empty one adds no blank line to their text. With `wind` and `sea` unknown it
  // holds "Not known everywhere: wind, waves."
  return partNames ? [t(texts.unknown, { what: partNames })] : [];
}

/** The summary that is written without a language model, as markdown. */
export function offlineSynopticSummary(
  snapshot: SynopticSnapshot,
  language: ContentLanguage,
  route: RouteContext | null,
  /** Whether the forecast is too old for an all-clear. */
  isOld = false,
): string {
  const t = textsIn(language);
  const {
    pressureRange,
    avgGradient,
    centers,
    fronts,
    strongestWind: wind,
    beyondLimits,
    unknown,
  } = snapshot;
  const { stepDeg } = snapshot;
  // Fronts that can't be detected count as 0 here, so they don't make conditions active by
  // themselves. The section on fronts says that they are unknown.
  const count = fronts ? fronts.cold + fronts.warm + fronts.occluded : 0;
  const place = ({ lat, lng }: LatLng) => formatLatLng(lat, lng, 0);
  const gradient = formatNumber(avgGradient, 1, language);
  // One of the three is enough, and it overrides every sentence about being within limits. The
  // gradient is compared before rounding, so 4.04 is already active.
  const isActive = beyondLimits.length > 0 || avgGradient > ACTIVE_GRADIENT || count > ACTIVE_FRONTS;
  const knots = wind && Math.round(wind.speed);
  // Compared with null because 0 knots is a known calm and needs a force as well. The force comes
  // from the rounded speed, so it fits the number printed beside it: 33.6 becomes 34, which is
  // force 8 on the Beaufort scale, not 7.
  const force = knots !== null && beaufort(knots);
  // A step of exactly 1° still counts as close. At 2° the summary adds that the points lie 120 NM
  // apart.
  const isWide = stepDeg > CLOSE_STEP_DEG;
  // Used only if conditions aren't active. The order matters: missing data comes first, then the
  // age of the forecast, then the width of the step. `favorable` is reached only if nothing is
  // unknown, the forecast isn't old and the points are close.
  const withinLimits = () => {
    if (unknown.length > 0) return texts.knownWithin;
    if (isOld) return texts.oldWithin;
    return isWide ? texts.betweenUnknown : texts.favorable;
  };
  // Each element becomes one line, and the empty strings separate the sections. Optional lines are
  // spread from lists, so they leave no gap when absent. The wording for the wind depends on
  // `isAlongRoute` and not on `route`: a route that lies off the chart is still named under the
  // advice, while the strongest wind is that of the whole view.
  return [
    `## ${t(texts.situation)}`,
    `**${snapshot.timestamp}**`,
    t(texts.pressure, { ...pressureRange, gradient }),
    ...centers.map((centre) =>
      t(centre.type === 'H' ? texts.high : texts.low, { hPa: centre.pressure, place: place(centre) }),
    ),
    '',
    `## ${t(texts.fronts)}`,
    fronts ? t(texts.frontCount, { count, ...fronts }) : t(texts.frontsUnknown),
    '',
    `## ${t(texts.wind)}`,
    wind && force
      ? t(snapshot.isAlongRoute ? texts.strongestOnRoute : texts.strongest, {
          wind: knots,
          force: force.force,
          name: t(force.label),
          from: formatLetters(compass16(wind.direction), language),
          place: place(wind),
        })
      : t(texts.windUnknown),
    ...(wind && isWide ? [t(texts.wideApart, { miles: stepDeg * NM_PER_DEGREE })] : []),
    '',
    `## ${t(texts.advice)}`,
    ...(route ? [t(texts.route, { name: route.name, count: route.waypoints.length })] : []),
    ...beyondLimits.map(({ text, values }) => `- ${t(text, values)}`),
    t(isActive ? texts.active : withinLimits()),
    ...unknownPartsLine(snapshot, language),
  ].join('\n');
}

/**
 * `toFixed` writes a decimal point whatever the language and keeps zeros, so 48 with one decimal
 * is "48.0".
 */
const rounded = (value: number, decimals: number) => value.toFixed(decimals);

export function formatRouteForPrompt({ name, waypoints }: RouteContext): string {
  // The sign moves into the letter: the first stands for zero and above, the second for negative
  // degrees. -4.5 with 'EW' gives "4.5°W".
  const part = (degrees: number, letters: string) =>
    `${Math.abs(degrees).toFixed(1)}°${letters.charAt(degrees >= 0 ? 0 : 1)}`;
  return [
    `Route: "${name}"`,
    ...waypoints.map(
      (wpt, i) =>
        `  ${i + 1}. ${nameOfWaypoint(waypoints, i)} (${part(wpt.lat, 'NS')} ${part(wpt.lng, 'EW')})`,
    ),
  ].join('\n');
}

/**
 * The figures for the language model. Always in French; the system prompt says in which language to answer. South and west are
 * negative, except in the route.
 */
export function formatSynopticForPrompt(snapshot: SynopticSnapshot, route: RouteContext | null): string {
  // The bounds are those of the grid, so their longitudes are folded here. Those of centres,
  // fronts and wind were folded when the snapshot was built. The counts of fronts cover all
  // markers, but `frontPositions` stops at 20, so 25 markers give only 20 lines with a position.
  const { bounds, pressureRange, centers, fronts, strongestWind: wind } = snapshot;
  return [
    `Zone: ${rounded(bounds.south, 0)}°N–${rounded(bounds.north, 0)}°N, ${rounded(foldLongitude(bounds.west), 0)}°E–${rounded(foldLongitude(bounds.east), 0)}°E`,
    `Pression: ${pressureRange.min}–${pressureRange.max} hPa`,
    `Gradient moyen: ${rounded(snapshot.avgGradient, 1)} hPa/°`,
    `Points de grille: ${snapshot.gridPointCount}`,
    `Heure: ${snapshot.timestamp}`,
    `Source: ${snapshot.source}`,
    ...centers.map(
      ({ type, lat, lng, pressure }) =>
        `Centre ${type}: ${rounded(lat, 1)}°N ${rounded(lng, 1)}°E — ${pressure} hPa`,
    ),
    fronts
      ? `Fronts: ${fronts.cold} froid, ${fronts.warm} chaud, ${fronts.occluded} occlus`
      : 'Fronts: inconnus',
    ...snapshot.frontPositions.map(
      ({ type, lat, lng }) => `Front ${FRENCH[type]}: ${rounded(lat, 1)}°N ${rounded(lng, 1)}°E`,
    ),
    wind
      ? `Vent le plus fort${snapshot.isAlongRoute ? ' sur la route' : ''}: ${Math.round(wind.speed)} kts de ${Math.round(wind.direction)}° à ${rounded(wind.lat, 1)}°N ${rounded(wind.lng, 1)}°E`
      : 'Vent: inconnu',
    `Distance entre les points: ${snapshot.stepDeg * NM_PER_DEGREE} NM`,
    ...unknownPartsLine(snapshot, 'fr'),
    ...(route ? ['', formatRouteForPrompt(route)] : []),
  ].join('\n');
}

/**
 * Used by the function above, which works because its body runs only when called, after this
 * constant is set. It needs a word for each `FrontType`.
 */
const FRENCH = { cold: 'froid', warm: 'chaud', occluded: 'occlus' } as const;

/**
 * Its headings are the same as those of the offline summary, so both texts have the same sections.
 * As the figures arrive in French, the order to answer in English is needed. It also covers the
 * case without a route, because the choice of prompt doesn't depend on one.
 */
const SYNOPTIC_ROUTE_PROMPT_EN = `You are a maritime meteorologist. You explain a synoptic chart to offshore sailors, who may have an active route.
Answer in English, in markdown, with exactly these four sections, max 200 words:
## Synoptic Situation
The overall pattern: highs, lows, how strong the gradient is.
## Fronts & Troughs
The detected fronts, about where they are and where they are likely to move, and which of them the route will cross.
## Wind Expectations
Wind direction and Beaufort force, from the isobars, the centres and the strongest wind given; leg by leg where there is a route.
## Sailing Recommendations
Practical advice for the route: favourable windows, legs to watch, timing. Without a route, for the area.
The data are one moment of a 7-day forecast. For a passage of thousands of miles or of weeks, say that the picture will change, and speak of the climate's usual patterns more than of passing features.
Write short sentences, use nautical terms and name the waypoints. Invent nothing that isn't in the data.`;

/**
 * Says the same as the English prompt, so the two should be changed together. Its headings match
 * the French ones of the offline summary.
 */
const SYNOPTIC_ROUTE_PROMPT_FR = `Tu es météorologue marin. Tu expliques une carte synoptique à des navigateurs au large, qui ont peut-être une route active.
Réponds en français, en markdown, avec exactement ces quatre sections, 200 mots max :
## Situation synoptique
Le schéma général : anticyclones, dépressions, force du gradient.
## Fronts et thalwegs
Les fronts détectés, leur position approximative, leur déplacement probable, et ceux que la route va croiser.
## Vent attendu
Direction du vent et force Beaufort, d'après les isobares, les centres et le vent le plus fort indiqué ; étape par étape s'il y a une route.
## Recommandations navigation
Des conseils pratiques pour la route : fenêtres favorables, étapes à surveiller, calendrier. Sans route, pour la zone.
Les données sont un instant d'une prévision à 7 jours. Pour une traversée de milliers de milles ou de plusieurs semaines, dis que la situation va changer, et parle des régimes climatiques habituels plutôt que des phénomènes passagers.
Écris des phrases courtes, avec des termes nautiques, et nomme les waypoints. N'invente rien qui ne soit dans les données.`;

/**
 * Asks for positions such as 30°W, while the figures give that longitude as "-30.0°E", so the
 * model has to convert the sign.
 */
const SYNOPTIC_REGIONAL_PROMPT_EN = `You are a maritime meteorologist. You analyse a large-scale chart of an ocean region with several pressure centres and fronts.
Answer in English, in markdown, with exactly these four sections, max 300 words:
## Synoptic Overview
Every centre with its position and strength, and the dominant pattern: zonal flow, blocking, a cut-off low.
## Active Fronts & Systems
All fronts with position and type, their movement, convergence zones, troughs and ridges, what is developing or dying.
## Regional Wind & Sea State
For each area or quadrant the wind direction and Beaufort force, from the isobars and the strongest wind given; the windiest and the calmest areas, and what it means for the sea.
## Passage Planning Outlook
Safety first: storm warnings, areas to avoid, favourable corridors. Then the trend of the next 24-48 hours and departure windows.
Use nautical terms, and write positions like "centered 48°N 30°W". Invent nothing that isn't in the data.`;

/**
 * Same sections and limits as the English one, in the same order.
 */
const SYNOPTIC_REGIONAL_PROMPT_FR = `Tu es météorologue marin. Tu analyses une carte à grande échelle d'une région océanique, avec plusieurs centres de pression et fronts.
Réponds en français, en markdown, avec exactement ces quatre sections, 300 mots max :
## Vue synoptique
Chaque centre avec sa position et son intensité, et le régime dominant : flux zonal, blocage, goutte froide.
## Fronts et systèmes actifs
Tous les fronts avec position et type, leur déplacement, les zones de convergence, thalwegs et dorsales, ce qui se creuse ou se comble.
## Vent et état de mer régional
Pour chaque zone ou quadrant, la direction du vent et la force Beaufort, d'après les isobares et le vent le plus fort indiqué ; les zones les plus ventées et les plus calmes, et les conséquences sur la mer.
## Perspectives pour la planification
La sécurité d'abord : avis de tempête, zones à éviter, couloirs favorables. Puis la tendance à 24-48 heures et les fenêtres de départ.
Emploie des termes nautiques, et écris les positions comme « centré 48°N 30°W ». N'invente rien qui ne soit dans les données.`;

/** The request to the language model: to explain a whole region, or the weather for the route. */
export function synopticRequest(
  snapshot: SynopticSnapshot,
  language: ContentLanguage,
  route: RouteContext | null,
  isRegional: boolean,
): LlmChatRequest {
  // Each pair has English first. Any language but 'fr' gets the English prompt.
  const [english, french] = isRegional
    ? [SYNOPTIC_REGIONAL_PROMPT_EN, SYNOPTIC_REGIONAL_PROMPT_FR]
    : [SYNOPTIC_ROUTE_PROMPT_EN, SYNOPTIC_ROUTE_PROMPT_FR];
  // A route is listed in the message even for a regional request. `maxTokens` cuts an answer off,
  // while the prompt only asks for a length, so the two must fit: 300 words in 800 tokens leaves
  // about 2.7 tokens a word, and 200 in 500 leaves 2.5. Raise them together. The low temperature
  // keeps the wording closer to the figures.
  return {
    systemPrompt: language === 'fr' ? french : english,
    messages: [{ role: 'user', content: formatSynopticForPrompt(snapshot, route) }],
    temperature: 0.4,
    maxTokens: isRegional ? 800 : 500,
  };
}
