/** The digits that OCR reads as these letters. */
const DIGITS: Readonly<Record<string, string>> = {
  O: '0',
  Q: '0',
  D: '0',
  G: '0',
  I: '1',
  L: '1',
  Z: '2',
  S: '5',
  B: '8',
};

const lettersToDigits = (letters: string) => letters.replace(/[A-Z]/g, (letter) => DIGITS[letter] ?? letter);

/**
 * Corrects typical OCR errors in a NAVTEX message. The digits of numbers are never changed, even if the number is impossible:
 * the sailor should notice it and check the photo.
 */
export function cleanOcrNavtexText(text: string): string {
  return (
    text
      .replace(/[“”]/g, '"')
      .replace(/[‘’]/g, "'")
      .replace(/\t/g, ' ')
      // The header: "2CZC PAG9".
      .replace(/\b[ZS2][C(][ZS2][C(]\s*([A-Z])([A-Z])\s?([A-Z\d]{2})\b/g, (_, station, subject, number) => {
        return `ZCZC ${station}${subject}${lettersToDigits(number)}`;
      })
      // Letters among digits: "O5", "1OO", "2l4".
      .replace(/\bO(?=\d)/g, '0')
      .replace(/(?<=\d)O+(?=\d|\b)/g, (letters) => '0'.repeat(letters.length))
      .replace(/(?<=\d)[lI](?=\d)/g, '1')
      // A stray letter after the end, and needless blanks.
      .replace(/NNNN\s+(?:[A-Z]\s*)?$/gm, 'NNNN')
      .replace(/ {3,}/g, '  ')
      .replace(/^[^\S\n]+$/gm, '')
      .replace(/\n{2,}/g, '\n')
      .trim()
      // Blanks within a time: "25 14 00 UTC".
      .replace(/\b(\d\d)\s(\d\d)\s?(\d\d)\s(UTC|Z)\b/g, '$1$2$3 $4')
      .replace(/\b(\d{3})\s(\d{3})\s(UTC|Z)\b/g, '$1$2 $3')
  );
}
