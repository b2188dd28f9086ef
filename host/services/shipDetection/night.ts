import type { Picture } from './view';

/** Darker pictures, of 255, show no ship to the model. */
const DARK = 50;
/** By infrared light cameras see no colours, and make the night as bright as the day. */
const COLOURLESS = 3;

/** Whether it is too dark to see a ship. `hasSun` is null while nobody knows where the boat is. */
export function isNight({ rgb }: Picture, hasSun: boolean | null): boolean {
  let [light, colour] = [0, 0];
  for (let at = 0; at < rgb.length; at += 3) {
    const [red, green, blue] = [rgb[at], rgb[at + 1], rgb[at + 2]] as [number, number, number];
    light += (red + green + blue) / rgb.length;
    colour += (3 * (Math.max(red, green, blue) - Math.min(red, green, blue))) / rgb.length;
  }
  return light < DARK || !(hasSun ?? colour > COLOURLESS);
}
