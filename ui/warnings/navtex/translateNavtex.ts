import type { ContentLanguage } from '../../core/i18n/language';
import { isInLexicon, splitWords } from './lexicon';
import { isWeather } from './navtexHeader';
import { withFullNames } from './navtexZones';
import { sentencesOf } from './sentences';
import type { TranslatedPart } from './translatedPart';

/**
 * Whether French keeps the order of all words. It doesn't where a noun follows another, a word that describes it or its name, as in
 * "DOVER BUOY". In weather messages a name is a heading: "DOVER FCST".
 */
function keepsOrder(sentence: readonly TranslatedPart[], inWeather: boolean): boolean {
  const words = sentence.filter(({ raw }) => raw.trim() !== '');
  return words.every(({ kind }, i) => {
    const before = words[i - 1];
    if (kind !== 'noun' || !before || before.kind === 'link') return true;
    return before.kind === 'fixed' && (inWeather || !/^["\p{L}]/u.test(before.raw));
  });
}

const elided = (french: string) => french.replace(/(?<!\p{L})de (?=[aeiouyàâéèêîôœ])/giu, 'd’');

/** A sentence in French; null if the lexicon doesn't cover all of it. */
function inFrench(sentence: readonly TranslatedPart[], inWeather: boolean): string | null {
  const words = sentence.map(({ wording }) => wording[1]);
  return words.includes(undefined) || !keepsOrder(sentence, inWeather)
    ? null
    : elided(words.join('')).replace(/(?<=\p{L}):/gu, '\u00a0:');
}

/** A sentence in English, with its abbreviations written out in capitals like its other words. */
const inEnglish = (sentence: readonly TranslatedPart[]) =>
  sentence
    .map(({ raw, wording: [english] }) =>
      english.toUpperCase() === raw.toUpperCase() ? raw : english.toUpperCase(),
    )
    .join('');

/** Words of other languages that aren't common in names of places. */
const FOREIGN_WORDS =
  /\b(?:VENT|AVIS|FEU|BOUEE|ETEINTE?|EPAVE|NAVIRES|PREVISIONS?|DANS|POUR|AVEC|SUR|PAS|VIENTO|AVISO|BOYA|FARO|APAGAD[OA]|BUQUES|PELIGRO|PARA|CON|VENTO|AVVISO|FANALE|SPENTO|NAVI|PERICOLO|NEL|FAROL|BOIA|NAVIOS|PERIGO|COM|UND|MIT|VON|BIS|TONNE|OG|FRA|TIL|VIND)\b/gi;

/** Whether a message is in English. National services use the country's language, which isn't translated. */
export function isEnglish(text: string): boolean {
  const foreign = text.match(FOREIGN_WORDS)?.length ?? 0;
  if (foreign === 0) return true;
  const english = splitWords(text).filter((word) => word.length > 3 && isInLexicon(word));
  return english.length >= foreign;
}

/**
 * Writes out the abbreviations of a NAVTEX message, and translates into French the sentences for which that is certain. Messages
 * in other languages stay as they were sent.
 */
export function translateNavtexText(text: string, language: ContentLanguage): string {
  if (!isEnglish(text)) return text;
  const inWeather = isWeather(text);
  const sentences = sentencesOf(withFullNames(text), inWeather);
  if (language === 'fr')
    return sentences.map((sentence) => inFrench(sentence, inWeather) ?? inEnglish(sentence)).join('');
  const parts = sentences.flat();
  return parts.some(({ isUnknown }) => isUnknown)
    ? inEnglish(parts)
    : parts.map(({ wording }) => wording[0]).join('');
}
