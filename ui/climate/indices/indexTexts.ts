/*
 * Puts the phase of a climate index and the months it covers into words, as messages that hold
 * both languages.
 */
import { inBothLanguages, lookUp, type Message, type Text } from '../../core/i18n/texts';
import { monthText, signedText } from '../climateWords';
import { type ClimateIndex, isStrong, phaseOf } from './climateIndices';
import { indices as texts } from './indicesTexts';

const NINO_PHASES = { positive: texts.elNino, negative: texts.laNina, neutral: texts.neutral };
const PHASES = { positive: texts.positive, negative: texts.negative, neutral: texts.neutral };

/** "El Niño, strong (+1.6)" */
export function phaseText(index: ClimateIndex): Message {
  const isNino = index.id === 'enso';
  const phase = (isNino ? NINO_PHASES : PHASES)[phaseOf(index)];
  // French needs two forms: "fort" for El Niño, and "forte" for La Niña and for a "phase" of the
  // NAO.
  const strong: Text = isNino && index.value > 0 ? texts.strongNino : texts.strong;
  return inBothLanguages((language) => {
    // Strong begins at 1.5 and neutral ends below 0.5, so "Neutral, strong" can't occur.
    const words = isStrong(index)
      ? lookUp(strong, language, { phase: { text: phase } })
      : lookUp(phase, language);
    return `${words} (${signedText(index.value, language)})`;
  });
}

/** "September to November 2026" */
export const monthsText = ({ months: [first, last] }: Pick<ClimateIndex, 'months'>): Message =>
  inBothLanguages((language) => {
    const [from, to] = [first, last].map((month) => monthText(month, language));
    if (first === last || !from || !to) return to ?? '';
    // The first month loses its year: December 2025 and February 2026 become "December to February
    // 2026".
    return lookUp(texts.months, language, { first: from.replace(/ \d+$/, ''), last: to });
  });
