import { type CountryGuide, flagOf } from './destinations';

/** Cached for the whole program: the fonts don't change while it runs. */
let hasFlagEmoji: boolean | undefined;

/** Draws a flag emoji and looks for colour. Many computers have no flags in their fonts and draw grey letters or boxes. */
function detectFlagEmoji(): boolean {
  const canvas = document.createElement('canvas');
  const context = canvas.getContext('2d', { willReadFrequently: true });
  if (!context) return false;
  context.font = '16px sans-serif';
  context.fillText('🇫🇷', 0, 16);
  const { data } = context.getImageData(0, 0, 32, 24);
  return data.some((value, i) => i % 4 === 0 && value !== data[i + 2]); // a pixel whose red and blue differ
}

/** The country's flag as an emoji; nothing where the computer can't draw it. */
export function Flag({ country }: { country: CountryGuide }) {
  hasFlagEmoji ??= detectFlagEmoji();
  return hasFlagEmoji && <span aria-hidden>{flagOf(country)}</span>;
}
