/** Replacements for letters that Unicode doesn't decompose into a base letter and an accent. */
const PLAIN: Readonly<Record<string, string>> = {
  æ: 'ae',
  œ: 'oe',
  ø: 'o',
  đ: 'd',
  ð: 'd',
  ł: 'l',
  þ: 'th',
  ß: 'ss',
  ı: 'i',
};

/** Lower-case text without accents, for searching: "acores" finds "Açores". */
export const withoutAccents = (text: string) =>
  text
    .toLowerCase()
    .normalize('NFD')
    .replace(/\p{M}/gu, '')
    .replace(/[æœøđðłþßı]/g, (letter) => PLAIN[letter] ?? letter);
