import type { RgbImage } from './view';

/** Mean brightness, of 255, below which the detection model finds no ships. */
const MIN_BRIGHTNESS = 50;
/** Mean saturation, of 255. Infrared images, which are bright even at night, have less. */
const MIN_SATURATION = 3;

/** Whether it is too dark to detect ships. `hasSun` is null while the boat's position is unknown. */
export function isNight({ rgb }: RgbImage, hasSun: boolean | null): boolean {
  let brightness = 0;
  let saturation = 0;
  for (let i = 0; i < rgb.length; i += 3) {
    const [red, green, blue] = [rgb[i], rgb[i + 1], rgb[i + 2]] as [number, number, number];
    brightness += (red + green + blue) / rgb.length;
    saturation += (3 * (Math.max(red, green, blue) - Math.min(red, green, blue))) / rgb.length;
  }
  return brightness < MIN_BRIGHTNESS || !(hasSun ?? saturation > MIN_SATURATION);
}
