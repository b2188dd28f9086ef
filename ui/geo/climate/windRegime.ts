/*
 * Turns one month of zone data into a short text in the chosen language, and rates its gales on
 * the scale that route legs also use. `describeWindRegime` ranks the sectors of the wind rose,
 * picks templates from `regime` by fixed limits and joins the filled sentences in a set order. The
 * limits are compared with the raw values; rounding is only for display.
 */
import { formatLetters, formatNumber } from '../../core/i18n/format';
import type { ContentLanguage } from '../../core/i18n/language';
import { defineTexts, textsIn } from '../../core/i18n/texts';
import { beaufort, seaName } from '../../core/i18n/weatherNames';
import type { RiskLevel } from './routeClimateRisk';
import type { ZoneMonth } from './zoneMonth';

export function galeRiskLevel(galesPercent: number): RiskLevel {
  if (galesPercent <= 3) return 'low';
  return galesPercent <= 10 ? 'medium' : 'high';
}

/**
 * `dominant`, `variable` and `primary` are looked up by the value of `steadiness`, so these keys
 * and its strings must match.
 */
const regime = defineTexts({
  dominant: [
    'Dominant wind from {{d}} ({{p}}% of time, {{s}} kts — {{w}}).',
    'Vent dominant de secteur {{d}} ({{p}} % du temps, {{s}} kts — {{w}}).',
  ],
  variable: [
    'Variable winds with no clear dominant direction. {{d}} is most frequent ({{p}}%).',
    'Vents variables sans direction dominante claire. {{d}} est le plus fréquent ({{p}} %).',
  ],
  primary: [
    'Primary wind from {{d}} ({{p}}%, {{s}} kts — {{w}}).',
    'Vent principal de secteur {{d}} ({{p}} %, {{s}} kts — {{w}}).',
  ],
  secondary: [
    'Secondary component from {{d}} ({{p}}%, {{s}} kts).',
    'Composante secondaire de secteur {{d}} ({{p}} %, {{s}} kts).',
  ],
  predictable: [
    'These two sectors cover {{share}}% of observations — predictable wind.',
    'Ces deux secteurs couvrent {{share}} % des observations — vent prévisible.',
  ],
  strongest: [
    'Strongest winds from {{d}} ({{s}} kts average).',
    'Vents les plus forts de secteur {{d}} ({{s}} kts en moyenne).',
  ],
  manyCalms: [
    '{{calms}}% calms — expect frequent motoring.',
    '{{calms}} % de calmes — prévoir moteur fréquemment.',
  ],
  fewCalms: [
    'Calms rare ({{calms}}%) — good sailing potential.',
    'Calmes rares ({{calms}} %) — bon potentiel voile.',
  ],
  manyGales: [
    '{{gales}}% of the time force 7 or more — watch weather windows carefully.',
    'Force 7 ou plus {{gales}} % du temps — choisissez bien votre fenêtre météo.',
  ],
  someGales: [
    '{{gales}}% of the time force 7 or more — moderate risk.',
    'Force 7 ou plus {{gales}} % du temps — risque modéré.',
  ],
  roughSea: [
    'Significant swell: {{waves}} m average — {{sea}}.',
    'Houle significative : {{waves}} m en moyenne — {{sea}}.',
  ],
  lightSea: ['Light seas ({{waves}} m average).', 'Mer peu formée ({{waves}} m moyen).'],
});

/** Describes a month's winds in a few sentences. Returns an empty text without a wind rose. */
export function describeWindRegime(month: ZoneMonth, language: ContentLanguage): string {
  const { windRose, calmsPercent: calms, galesPercent: gales, waveHeight } = month;
  // Sorted as copies, because `sort` reorders in place and would disturb the month's own rose.
  const [dominant, secondary] = [...windRose].sort((a, b) => b.percent - a.percent);
  const strongest = [...windRose].sort((a, b) => b.avgSpeed - a.avgSpeed)[0];
  if (!dominant || !strongest) return '';

  const t = textsIn(language);
  // The Beaufort name comes from the unrounded speed: 3.9 kts is printed as 4 but called light
  // air.
  const values = ({ direction, percent, avgSpeed }: typeof dominant) => ({
    d: formatLetters(direction, language),
    p: Math.round(percent),
    s: Math.round(avgSpeed),
    w: t(beaufort(avgSpeed).label).toLowerCase(),
  });
  const waves = formatNumber(waveHeight, 1, language);
  // The second sector counts here even when it is too rare for its own sentence: 61.6 and 5 make
  // 66.6, printed as 67%.
  const share = dominant.percent + (secondary?.percent ?? 0);
  const sentences: string[] = [];

  const steadiness = dominant.percent >= 25 ? 'dominant' : dominant.percent < 15 ? 'variable' : 'primary';
  sentences.push(t(regime[steadiness], values(dominant)));
  if (secondary && secondary.percent >= 10) sentences.push(t(regime.secondary, values(secondary)));
  if (share >= 40) sentences.push(t(regime.predictable, { share: Math.round(share) }));
  // The strongest sector may be a rare one, so it is named only if it beats the most frequent by
  // more than 3 kts.
  if (strongest.avgSpeed > dominant.avgSpeed + 3) sentences.push(t(regime.strongest, values(strongest)));
  // Between 1 and 10 percent, calms are unremarkable and get no sentence.
  if (calms >= 10) sentences.push(t(regime.manyCalms, { calms }));
  else if (calms <= 1) sentences.push(t(regime.fewCalms, { calms }));
  // Here 10 already brings the stronger warning, whereas `galeRiskLevel` still rates it medium.
  if (gales >= 10) sentences.push(t(regime.manyGales, { gales }));
  else if (gales >= 3) sentences.push(t(regime.someGales, { gales }));
  // Heights between 1 and 3 m add nothing.
  if (waveHeight >= 3)
    sentences.push(t(regime.roughSea, { waves, sea: t(seaName(waveHeight)).toLowerCase() }));
  else if (waveHeight <= 1) sentences.push(t(regime.lightSea, { waves }));
  return sentences.join(' ');
}
