/*
 * Turns a polar into a request for the language model. `bestPointsAtTws` condenses each wind speed
 * to its best points, `polarPerformanceText` writes these as a Markdown table with key facts, and
 * `polarAnalysisRequest` adds the instructions in the reader's language. The model gets these
 * summaries and not the full speed table. The prompts refer to the table, the efficiency and the
 * plateau, so a change to the text may need a change to both prompts.
 */
import type { ContentLanguage } from '../../../core/i18n/language';
import type { LlmChatRequest } from '../../../core/net/languageModel';
import type { BoatSpecs, Polar } from '../polar';
import { bestPointsAtTws, type TwsPerformance } from './polarPoints';

/**
 * The specs appear in the text in this order, with these names and units. The numbers are not
 * converted, so `BoatSpecs` must hold them in the same units.
 */
const SPECS: readonly [keyof BoatSpecs, name: string, unit: string][] = [
  ['loa', 'LOA', 'm'],
  ['beam', 'beam', 'm'],
  ['draft', 'draft', 'm'],
  ['displacement', 'displacement', 'kg'],
  ['mainSail', 'main', 'm²'],
  ['genoa', 'genoa', 'm²'],
  ['spinnaker', 'spinnaker', 'm²'],
];

/**
 * Leaves out specs that are missing or 0, so that the model doesn't take 0 for a measurement. With
 * only a `mainSail` of 40.3 and a `spinnaker` of 108.41 the line is "Specs: main 40.3 m²,
 * spinnaker 108.41 m²".
 */
function boatSpecsText({ boatSpecs = {} }: Polar): string {
  const specs = SPECS.flatMap(([key, name, unit]) =>
    boatSpecs[key] ? [`${name} ${boatSpecs[key]} ${unit}`] : [],
  );
  return specs.length > 0 ? `Specs: ${specs.join(', ')}` : '';
}

/**
 * The columns must have the same number and order as `cells` below. Three of them share the
 * heading "@ TWA" and belong to the column on their left.
 */
const HEAD = [
  '| TWS (kts) | Best speed | @ TWA | Upwind VMG | @ TWA | Downwind VMG | @ TWA | Efficiency (kts/kts) |',
  '|----------|-----------|-------|-----------|-------|--------------|-------|--------------------|',
];

/** Table of the best speeds and angles in each wind speed. */
export const polarSummaryTable = (winds: readonly TwsPerformance[]): string =>
  [
    ...HEAD,
    ...winds.map((wind) => {
      // Speeds have one decimal, but VMG and efficiency have two, because they differ less from
      // wind to wind.
      const cells = [
        wind.tws,
        wind.bestSpeed.toFixed(1),
        `${wind.bestAngle}°`,
        wind.beatVmg.toFixed(2),
        `${wind.beatAngle}°`,
        wind.runVmg.toFixed(2),
        `${wind.runAngle}°`,
        wind.efficiency.toFixed(2),
      ];
      return `| ${cells.join(' | ')} |`;
    }),
  ].join('\n');

/** Describes a polar for the language model, in a table and key facts; empty if the polar has no speeds. */
export function polarPerformanceText(polar: Polar): string {
  // Winds in which the boat has no speed are dropped here, so they are neither in the table nor in
  // the key facts.
  const winds = polar.tws.map((tws) => bestPointsAtTws(polar, tws)).filter(({ bestSpeed }) => bestSpeed > 0);
  // The comparison is strict, so of equal winds the first in the table wins. `winds` must not be
  // empty: the start value would be undefined, which the cast hides.
  const windWithHighest = (key: 'efficiency' | 'bestSpeed') =>
    winds.reduce((best, next) => (next[key] > best[key] ? next : best), winds[0] as TwsPerformance);
  // Must come before the next lines, which read fields of the winds found and would throw on an
  // empty list.
  if (winds.length === 0) return '';
  const [efficient, fastest] = [windWithHighest('efficiency'), windWithHighest('bestSpeed')];
  // The first wind in table order that reaches 95% of the peak: with a peak of 8 kn, the first
  // with at least 7.6 kn. The fastest wind itself meets the condition, so the fallback only
  // satisfies the type checker.
  const plateau = winds.find(({ bestSpeed }) => bestSpeed >= 0.95 * fastest.bestSpeed) ?? fastest;
  // An empty text is left out below, so that it doesn't leave a blank line under the boat's name.
  const specs = boatSpecsText(polar);
  return [
    `Boat: ${polar.name}`,
    ...(specs ? [specs] : []),
    '',
    'Performance grid (best point of sail per wind speed):',
    polarSummaryTable(winds),
    '',
    'Key facts:',
    `- Most efficient wind (best boat-speed per knot of wind): ${efficient.tws} kts (ratio ${efficient.efficiency.toFixed(2)}, ${efficient.bestSpeed.toFixed(1)} kts at ${efficient.bestAngle}°)`,
    `- Fastest overall: ${fastest.bestSpeed.toFixed(1)} kts at ${fastest.tws} kts TWS / ${fastest.bestAngle}° TWA`,
    `- Speed plateau (≥95% of peak) starts at ${plateau.tws} kts TWS (${plateau.bestSpeed.toFixed(1)} kts)`,
  ].join('\n');
}

/**
 * The data are written in English for both languages, so each prompt states the language of the
 * answer. Both prompts ask for the same four sections and the same length and need to be changed
 * together. The `Record` type makes the compiler demand a prompt for each content language.
 */
const PROMPTS: Record<ContentLanguage, string> = {
  en: [
    `You are a sailing performance coach and weather router. You are given a sailboat's polar (boat speed by wind angle and wind speed) and you explain it to the skipper in plain language.`,
    `Respond in English with nautical terminology (close-hauled, close reach, beam reach, broad reach, running, VMG, point of sail).`,
    `CRITICAL: Base your analysis ONLY on the numbers in the table provided. Do NOT invent data or specs of a real boat with the same name. If the polar is marked "estimated", briefly remind the reader it is an estimate to be refined.`,
    `Structure your answer with these markdown (##) sections:`,
    `## Boat character — 2-3 sentences: is it well-canvased/underpowered, light/heavy, what its curve looks like (from efficiency and plateau).`,
    `## Best winds — the wind range where it is most efficient and fastest; when it is sluggish (underpowered) and when to reef (plateau / hull speed).`,
    `## Best points of sail — best upwind angle (VMG) and best downwind angle (VMG); points of sail to avoid (e.g. dead downwind if slow).`,
    `## Practical advice — concrete sail plan and routing tactics (e.g. "favor reaching", "don't pinch below 8 kts", "gybe downwind rather than run dead").`,
    `Be concrete, cite the angles and speeds from the table. Limit: 280 words. Markdown format.`,
  ].join('\n'),
  fr: [
    `Tu es un coach de performance à la voile et routeur météo. On te donne la polaire d'un voilier (vitesse bateau par angle et force de vent) et tu l'expliques à son skipper en langage clair.`,
    `IMPORTANT : Réponds ENTIÈREMENT en français, terminologie nautique française (près, bon plein, travers, largue, grand largue, vent arrière, VMG, allure).`,
    `CRITIQUE : Base-toi UNIQUEMENT sur les chiffres du tableau fourni. N'invente PAS de données ni de caractéristiques d'un vrai bateau du même nom. Si la polaire est marquée « estimée », rappelle brièvement que c'est une estimation à affiner.`,
    `Structure ta réponse avec ces sections markdown (##) :`,
    `## Caractère du bateau — 2-3 phrases : est-il toilé/sous-toilé, léger/lourd, à quoi ressemble sa courbe (d'après efficacité et plateau).`,
    `## Meilleurs vents — dans quelle plage de vent il est le plus efficace et le plus rapide ; quand il est mou (sous-toilé) et quand il faut réduire (plateau/vitesse de coque).`,
    `## Meilleures allures — le meilleur cap au près (angle VMG) et la meilleure allure au portant (angle VMG) ; les allures à éviter (ex : vent arrière plein s'il est lent).`,
    `## Conseils pratiques — plan de voilure et tactique de routage concrets (ex : « privilégier le largue », « éviter de serrer au près sous 8 kts », « empanner en descentes plutôt que vent arrière »).`,
    `Sois concret, cite les angles et vitesses du tableau. Limite : 280 mots. Format markdown.`,
  ].join('\n'),
};

/** The request that lets the language model explain a polar; null if the polar has no speeds. */
export function polarAnalysisRequest(polar: Polar, language: ContentLanguage): LlmChatRequest | null {
  // The user message holds only the data, and the system prompt holds the instructions. The
  // prompts limit the answer to 280 words; a higher limit there may need a higher `maxTokens` too,
  // or the answer is cut off.
  const content = polarPerformanceText(polar);
  if (!content) return null;
  return {
    systemPrompt: PROMPTS[language],
    messages: [{ role: 'user', content }],
    temperature: 0.4,
    maxTokens: 650,
  };
}
