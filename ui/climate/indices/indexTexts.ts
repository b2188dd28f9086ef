import { formatNumber } from '../../core/i18n/format';
import { MONTHS } from '../../core/i18n/months';
import { inEach, lookUp, type Text, type Told } from '../../core/i18n/texts';
import { type ClimateIndex, isStrong, phaseOf } from './climateIndices';
import { indices as texts } from './indicesTexts';

const NINO_PHASES = { positive: texts.elNino, negative: texts.laNina, neutral: texts.neutral };
const PHASES = { positive: texts.positive, negative: texts.negative, neutral: texts.neutral };

/** "El Niño, strong (+1.6)" */
export function phaseText(index: ClimateIndex): Told {
  const isNino = index.id === 'enso';
  const phase = (isNino ? NINO_PHASES : PHASES)[phaseOf(index)];
  const strong: Text = isNino && index.value > 0 ? texts.strongNino : texts.strong;
  return inEach((language) => {
    const words = isStrong(index)
      ? lookUp(strong, language, { phase: { text: phase } })
      : lookUp(phase, language);
    return `${words} (${index.value > 0 ? '+' : ''}${formatNumber(index.value, 1, language)})`;
  });
}

/** "September to November 2026" */
export function monthsText({ months: [first, last] }: Pick<ClimateIndex, 'months'>): Told {
  return inEach((language) => {
    const nameOf = (month: number) => {
      const name = lookUp(MONTHS[month % 12] ?? '', language);
      return language === 'fr' ? name.toLowerCase() : name;
    };
    const year = Math.floor(last / 12);
    if (first === last) return `${nameOf(last)} ${year}`;
    return `${lookUp(texts.months, language, { first: nameOf(first), last: nameOf(last) })} ${year}`;
  });
}
