import { type CountryGuide, flagOf } from './destinations';

let areDrawn: boolean | undefined;

/** Many computers have no pictures for flags, and show letters or boxes: those are grey. */
function drawsFlags(): boolean {
  const canvas = document.createElement('canvas');
  const context = canvas.getContext('2d', { willReadFrequently: true });
  if (!context) return false;
  context.font = '16px sans-serif';
  context.fillText('🇫🇷', 0, 16);
  const { data } = context.getImageData(0, 0, 32, 24);
  return data.some((value, i) => i % 4 === 0 && value !== data[i + 2]);
}

export function Flag({ country }: { country: CountryGuide }) {
  areDrawn ??= drawsFlags();
  return areDrawn && <span aria-hidden>{flagOf(country)}</span>;
}
