import { setTimeout as pause } from 'node:timers/promises';
import type { CameraFault } from '../../../common/shipDetection';
import type { ReadImages } from './cameraFeed';
import type { SharpImage } from './packages';

// A simulated camera for sailors without one: a drawn sea with a ship, in which the detector searches as in any image.

const WIDTH = 1280;
const HEIGHT = 720;
const HORIZON = 330;
const IMAGE_MS = 250;
/** Time that the ship takes to cross the image. */
const CROSSING_MS = 10 * 60_000;

const YACHT = `<path d="M-42-12H46L36 0H-32Z" fill="#f4f4f0"/><path d="M-42-12H46L45-9H-40Z" fill="#223344"/>
<path d="M-20-12-14-18H14L20-12Z" fill="#dde"/><path d="M0-12V-100" stroke="#888" stroke-width="1.5"/>
<path d="M-2-20V-98Q-26-50-38-20Z" fill="#fff"/><path d="M2-92Q20-50 42-14L6-18Z" fill="#eef"/>`;

const BOXES = [34, 30, 41, 33, 38, 30, 36, 41, 32, 37, 30, 35, 39]
  .map((height, i) => {
    const colour = ['#3b6ea5', '#8a8f98', '#c9a23c', '#6b8f4e', '#b5523b'][i % 5];
    return `<rect x="${-60 + 11 * i}" y="${-height}" width="10" height="${height - 17}" fill="${colour}"/>`;
  })
  .join('');

const CARGO_SHIP = `<path d="M-100-16 100-20 90 4H-94Z" fill="#7a2a22"/><path d="M-100-16 100-20 98-15-99-11Z" fill="#24303c"/>
<path d="M-92-16V-46H-66V-16Z" fill="#f2f2ee"/><path d="M-95-46H-63V-50H-95Z" fill="#dcdcd6"/>
<path d="M-90-42H-68V-39H-90Z" fill="#334455"/><path d="M-86-50V-62H-78V-50Z" fill="#d9822b"/>${BOXES}`;

const gradient = (id: string, top: string, bottom: string) =>
  `<linearGradient id="${id}" x2="0" y2="1"><stop stop-color="${top}"/><stop offset="1" stop-color="${bottom}"/></linearGradient>`;

/** Draws the image as SVG. `position` is the ship's, from 0 at the left to 1 at the right. */
export function drawnSea(ship: 'yacht' | 'cargoShip' | null, position = 0.5): string {
  const transformedShip = ship && (ship === 'yacht' ? `scale(1.3)">${YACHT}` : `scale(.45)">${CARGO_SHIP}`);
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${WIDTH}" height="${HEIGHT}"><defs>
${gradient('sky', '#6fa3d8', '#dce9f2')}${gradient('sea', '#4d7896', '#1d3f5c')}</defs>
<rect width="100%" height="${HORIZON}" fill="url(#sky)"/><rect y="${HORIZON}" width="100%" height="100%" fill="url(#sea)"/>
${transformedShip ? `<g transform="translate(${(position * WIDTH).toFixed(1)} ${HORIZON + 12}) ${transformedShip}</g>` : ''}</svg>`;
}

/** Reads the simulated camera. Its ship is a yacht if the camera's address contains "sail", else a cargo ship. */
export function readDemonstration(address: string, sharp: (image: Buffer) => SharpImage): ReadImages {
  const ship = /sail/i.test(address) ? 'yacht' : 'cargoShip';
  return async (onImage, signal): Promise<CameraFault> => {
    const startedMs = Date.now();
    while (!signal.aborted) {
      const position = (0.3 + (Date.now() - startedMs) / CROSSING_MS) % 1;
      onImage(
        await sharp(Buffer.from(drawnSea(ship, position)))
          .jpeg()
          .toBuffer(),
      );
      await pause(IMAGE_MS, undefined, { signal }).catch(() => {});
    }
    return 'noStream';
  };
}
