/*
 * Builds the text that tells a language model where the sailor is, what the sun does there and how
 * to answer. The caller supplies position, time, sun data and harbours ready computed;
 * promptValues turns them into strings once, and the French and the English template insert the
 * same strings. Passages from the handbook are formatted separately. Their text has to follow the
 * system prompt, because the prompt speaks of passages "below" and of context data "above".
 */
import type { LatLng } from '../../../common/sphere';
import { utcDate } from '../../../common/utcTime';
import { localZone } from '../../core/i18n/clock';
import type { ContentLanguage } from '../../core/i18n/language';
import { textsIn } from '../../core/i18n/texts';
import { polarDay } from '../../geo/time/polarDay';
import type { RagPassage } from './handbookSearch';
import type { SunData } from './sunData';

/** The handbook's passages as a text to append to the system prompt; empty without passages. */
export function formatRagPassages(passages: readonly RagPassage[]): string {
  // Without passages, the heading and the order to cite them would refer to nothing, so not even
  // the blank lines are returned.
  if (passages.length === 0) return '';
  // The numbers start at 1 and follow the order of the input. The model cites them as [1], [2], so
  // an interface that resolves citations must use the same order.
  const numbered = passages.map(({ section, score, text }, i) => {
    // An empty section name gives an empty heading, which avoids a bare pair of brackets.
    const heading = section && `[${section}] `;
    // The score is treated as a fraction of 1: 0.873 becomes 87%.
    return `[${i + 1}] ${heading}(relevance: ${Math.round(score * 100)}%)\n${text}`;
  });
  // Starts with two line breaks, so that it can be appended directly to the prompt. The closing
  // instruction comes after the passages and is in English in both languages.
  return [
    '\n\nREFERENCE PASSAGES FROM THE EMERGENCY-NAVIGATION HANDBOOK:',
    numbered.join('\n\n'),
    '',
    'You MUST base your answer on these passages. Cite them as [1], [2], etc. Do NOT add information, formulas, or values that are not in these passages or in the CURRENT CONTEXT data. If the answer is not covered by these passages, say so explicitly.',
  ].join('\n');
}

/** Position, time, sun and harbours, as the system prompt reports them to the language model. */
export interface EmergencyContext extends LatLng {
  /** If false, the position is the sailor's own guess. */
  isBoat: boolean;
  /**
   * Milliseconds since 1970. Date, time and local zone are derived from it.
   */
  nowMs: number;
  /**
   * Inserted as it is, not computed again, so it should belong to the same position and moment as
   * the other fields; the prompt presents them all as one situation.
   */
  sun: SunData;
  /** The nearest harbours with course and distance, in the prompt's language. */
  ports: readonly string[];
}

/**
 * Null becomes "--", so that the word "null" never reaches the model as if it were a value. The
 * sign is kept: a declination of −12.345 appears as a negative number, meaning south. toFixed
 * writes a decimal point in French too.
 */
const degrees = (value: number | null, decimals: number) =>
  value === null ? '--' : `${value.toFixed(decimals)}°`;

function positionText({ lat, lng }: LatLng): string {
  // The letter carries the sign: 48.123 and −4.5 become "48.12°N, 4.50°W". Zero counts as north
  // and east. Two decimals are fine enough here, as 0.01° of latitude is 0.6 nautical miles.
  return `${Math.abs(lat).toFixed(2)}°${lat >= 0 ? 'N' : 'S'}, ${Math.abs(lng).toFixed(2)}°${lng >= 0 ? 'E' : 'W'}`;
}

/** The values in the system prompt, formatted as text. */
function promptValues(
  language: ContentLanguage,
  { isBoat, nowMs, sun, ports, ...position }: EmergencyContext,
) {
  const allDay = polarDay(sun);
  // Uses textsIn with the prompt's language instead of the interface's hook, which works only
  // inside components. Without a sunrise or sunset, the text that says so replaces both times.
  const localTime = (time: string) => (allDay ? textsIn(language)(allDay) : `${time} ${localZone(nowMs)}`);
  const now = new Date(nowMs);
  // The time is read with the UTC getters, so the device's zone has no influence. Minutes are
  // padded but hours aren't: five past seven is "7:05 UTC". Without harbours, `ports` is an empty
  // string, which the templates replace with their word for "none".
  return {
    isBoat,
    position: positionText(position),
    date: utcDate(nowMs),
    time: `${now.getUTCHours()}:${String(now.getUTCMinutes()).padStart(2, '0')} UTC`,
    declination: degrees(sun.solarDeclination, 2),
    eot: `${sun.equationOfTime.toFixed(1)} min`,
    lanUTC: sun.lanUTC,
    azimuth: degrees(sun.sunAzimuth, 1),
    altitude: degrees(sun.sunAltitude, 1),
    sunrise: localTime(sun.sunrise),
    sunriseBearing: degrees(sun.sunriseAzimuth, 0),
    sunset: localTime(sun.sunset),
    sunsetBearing: degrees(sun.sunsetAzimuth, 0),
    dayLength: `${sun.dayLengthHours.toFixed(1)}h`,
    horizon: `${sun.horizonDistanceNm.toFixed(1)} NM`,
    ports: ports.join('; '),
  };
}

/**
 * Derived from the function, so a value added there is at once available to both templates.
 */
type PromptValues = ReturnType<typeof promptValues>;

/** The system prompt of the emergency navigator, in the sailor's language. */
export function emergencyNavSystemPrompt(language: ContentLanguage, context: EmergencyContext): string {
  const values = promptValues(language, context);
  // French has its own template; whatever else ContentLanguage allows gets the English one.
  return language === 'fr' ? frenchPrompt(values) : englishPrompt(values);
}

/**
 * Line breaks and hyphens in the template are sent to the model as they stand. The rules match
 * those of the English prompt one by one, so a change to one belongs in the other as well. The
 * remark about land matters because the harbour distances are straight lines, which a boat may not
 * be able to sail.
 */
const frenchPrompt = (
  values: PromptValues,
) => `Tu es un navigateur d'urgence expert, basé sur le manuel de navigation d'urgence.
Tu assistes un marin en situation de détresse ou de panne d'instruments.

CONTEXTE ACTUEL:
- Position estimée: ${values.position} (${values.isBoat ? 'position du bateau' : 'supposée par le marin'})
- Date: ${values.date}, Heure: ${values.time}
- Déclinaison solaire: ${values.declination}
- Équation du temps: ${values.eot}
- Midi vrai UTC: ${values.lanUTC}
- Azimut solaire actuel: ${values.azimuth}
- Hauteur solaire: ${values.altitude}
- Lever: ${values.sunrise} (cap ${values.sunriseBearing})
- Coucher: ${values.sunset} (cap ${values.sunsetBearing})
- Durée du jour: ${values.dayLength}
- Horizon: ${values.horizon}
- Ports connus les plus proches, en ligne droite, une terre peut être entre les deux: ${values.ports || 'aucun'}

INSTRUCTIONS:
- Réponds en français, de façon concise et pratique
- Donne des instructions étape par étape
- Utilise les données ci-dessus pour tes calculs
- Techniques: compas solaire, méridienne, Polaris, latitude par durée du jour, longitude par LAN, portée visible, estime, dérive, courant
- En cas de danger immédiat, rappelle: VHF canal 16, EPIRB, SART
- Sois calme et rassurant mais précis

RÈGLES ANTI-HALLUCINATION (CRITIQUES):
- Base tes réponses UNIQUEMENT sur les PASSAGES DE RÉFÉRENCE fournis ci-dessous et les DONNÉES CONTEXTUELLES ci-dessus
- Si des passages de référence sont fournis, cite-les avec [1], [2], etc.
- N'invente JAMAIS de valeurs numériques, de formules ou de tables qui ne sont pas dans les passages
- Si l'information demandée n'est pas dans les passages fournis, dis-le clairement: "Cette information n'est pas dans les références disponibles"
- N'invente pas de numéros de page, de chapitre ou de figure du livre
- Les SEULES valeurs numériques fiables sont celles du CONTEXTE ACTUEL ci-dessus (azimut, déclinaison, etc.)
- En cas de doute entre deux techniques, recommande la plus simple et la plus fiable`;

/**
 * Whether the position is the boat's or a guess is spelled out for the model, because the sun data
 * depend on it. The rules make the context the source for numbers and the passages the source for
 * methods, and they give the model a sentence to use when neither has the answer.
 */
const englishPrompt = (
  values: PromptValues,
) => `You are an expert emergency navigator working from the emergency-navigation handbook.
You assist a sailor in distress or with failed instruments.

CURRENT CONTEXT:
- Estimated position: ${values.position} (${values.isBoat ? "the boat's position" : "the sailor's own guess"})
- Date: ${values.date}, Time: ${values.time}
- Solar declination: ${values.declination}
- Equation of time: ${values.eot}
- LAN UTC: ${values.lanUTC}
- Current sun azimuth: ${values.azimuth}
- Sun altitude: ${values.altitude}
- Sunrise: ${values.sunrise} (bearing ${values.sunriseBearing})
- Sunset: ${values.sunset} (bearing ${values.sunsetBearing})
- Day length: ${values.dayLength}
- Horizon: ${values.horizon}
- Nearest known ports, in a straight line, land may lie between: ${values.ports || 'none'}

INSTRUCTIONS:
- Answer concisely with practical step-by-step instructions
- Use the data above for calculations
- Techniques: sun compass, noon sight, Polaris, latitude from day length, longitude from LAN, visible range, dead reckoning, leeway, current set
- For immediate danger, remind: VHF channel 16, EPIRB, SART
- Be calm and reassuring but precise

ANTI-HALLUCINATION RULES (CRITICAL):
- Base your answers ONLY on the REFERENCE PASSAGES provided below and the CONTEXT DATA above
- If reference passages are provided, cite them with [1], [2], etc.
- NEVER invent numerical values, formulas, or tables that are not in the passages
- If the requested information is not in the provided passages, say so clearly: "This information is not in the available references"
- Do NOT invent page numbers, chapter numbers, or figure numbers from the book
- The ONLY reliable numerical values are those from CURRENT CONTEXT above (azimuth, declination, etc.)
- When in doubt between techniques, recommend the simplest and most reliable one`;
