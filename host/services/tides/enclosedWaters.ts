import { type KeepOut, keepOut, legTouches } from '../../../common/land/keepOut';
import type { LatLng } from '../../../common/sphere';

/** A water behind a dam or a narrow entrance, whose tide differs from that of the sea outside. */
interface EnclosedWater {
  /** What a sailor has to know about its tide, in English and French. */
  remark: [string, string];
  /** Whether the heights of the gauge outside are shown nevertheless. */
  hasSeaTide: boolean;
  outline: KeepOut;
}

/**
 * Describes an enclosed water. `corners` are those of its outline, as pairs of latitude and longitude. The outline isn't for
 * drawing: it stays some 0.3 NM inside the dams, and runs over land elsewhere.
 */
const water = (
  english: string,
  french: string,
  corners: string,
  { hasSeaTide = false } = {},
): EnclosedWater => ({
  remark: [english, french],
  hasSeaTide,
  outline: keepOut(
    corners.split(', ').map((corner) => {
      const [lat, lng] = corner.split(' ').map(Number) as [number, number];
      return { lat, lng };
    }),
  ),
});

/** Made by hand from general knowledge. The Oosterschelde is missing because its barrier only closes in storms. */
const ENCLOSED_WATERS: readonly EnclosedWater[] = [
  water(
    'No tide in the Veerse Meer: the Veerse Gatdam and the Zandkreekdam keep it out.',
    'Pas de marée dans le Veerse Meer, fermé par le Veerse Gatdam et le Zandkreekdam.',
    '51.577 3.622, 51.588 3.662, 51.578 3.7, 51.572 3.8, 51.555 3.858, 51.54 3.863, 51.525 3.83, 51.525 3.7, 51.54 3.64',
  ),
  water(
    'No tide in the Grevelingenmeer: the Brouwersdam and the Grevelingendam keep it out.',
    'Pas de marée dans le Grevelingenmeer, fermé par le Brouwersdam et le Grevelingendam.',
    '51.738 3.822, 51.793 3.886, 51.805 3.95, 51.79 4.02, 51.755 4.09, 51.705 4.13, 51.67 4.085, 51.665 4.05, 51.685 4, 51.705 3.92, 51.71 3.85',
  ),
  water(
    'No tide in the Volkerak: the Philipsdam and the Volkerakdam keep it out.',
    'Pas de marée dans le Volkerak, fermé par le Philipsdam et le Volkerakdam.',
    '51.672 4.19, 51.695 4.2, 51.685 4.38, 51.66 4.38, 51.64 4.25, 51.655 4.2',
  ),
  water(
    'The tide in the Haringvliet and the Hollands Diep is only some 0.3 m, behind the Haringvlietdam.',
    'La marée dans le Haringvliet et le Hollands Diep n’est que d’environ 0,3 m, derrière le Haringvlietdam.',
    '51.815 4.062, 51.845 4.085, 51.8 4.25, 51.75 4.4, 51.73 4.62, 51.69 4.62, 51.7 4.42, 51.77 4.15',
  ),
  water(
    'No tide in the Noordzeekanaal: the locks of IJmuiden keep it out.',
    'Pas de marée dans le Noordzeekanaal, fermé par les écluses d’IJmuiden.',
    '52.455 4.615, 52.475 4.62, 52.45 4.8, 52.42 4.96, 52.36 4.96, 52.4 4.8',
  ),
  water(
    'No tide in the IJsselmeer and the Markermeer: the Afsluitdijk keeps it out.',
    'Pas de marée dans l’IJsselmeer et le Markermeer, fermés par l’Afsluitdijk.',
    '52.925 5.055, 53.012 5.215, 53.064 5.345, 53.09 5.41, 53.08 5.45, 52.95 5.55, 52.85 5.8, 52.65 6.05, 52.5 5.95, 52.4 5.7, 52.3 5.35, 52.3 5.05, 52.4 4.96, 52.6 4.9, 52.8 4.95, 52.915 5.03',
  ),
  water(
    'No tide in the Lauwersmeer: the dam of Lauwersoog keeps it out.',
    'Pas de marée dans le Lauwersmeer, fermé par la digue de Lauwersoog.',
    '53.4 6.13, 53.4 6.23, 53.33 6.27, 53.33 6.12',
  ),
  water(
    'Above the Rance barrage the power station controls the tide, and publishes its heights.',
    'En amont du barrage de la Rance, l’usine marémotrice règle la marée et en publie les hauteurs.',
    '48.614 -2.05, 48.614 -1.99, 48.5 -1.94, 48.44 -1.99, 48.5 -2.05',
  ),
  water(
    'No tide in Cardiff Bay: the barrage keeps it out.',
    'Pas de marée dans la baie de Cardiff, fermée par son barrage.',
    '51.449 -3.172, 51.457 -3.165, 51.468 -3.16, 51.47 -3.2, 51.45 -3.2',
  ),
  water(
    'No tide in Lake Washington and Lake Union: the Ballard Locks keep it out.',
    'Pas de marée dans les lacs Washington et Union, fermés par les écluses de Ballard.',
    '47.658 -122.39, 47.675 -122.39, 47.7 -122.33, 47.77 -122.27, 47.77 -122.2, 47.5 -122.19, 47.5 -122.27, 47.6 -122.3, 47.628 -122.345',
  ),
  water(
    'No tide in the Charles River: the dam at Boston keeps it out.',
    'Pas de marée dans la Charles River, fermée par le barrage de Boston.',
    '42.365 -71.066, 42.372 -71.068, 42.375 -71.13, 42.35 -71.13, 42.352 -71.075',
  ),
  water(
    'In the Golfe du Morbihan the tide is later and lower than at the gauge outside: at Vannes by some two hours.',
    'Dans le golfe du Morbihan, la marée est plus tardive et plus faible qu’au marégraphe extérieur : d’environ deux heures à Vannes.',
    '47.556 -2.912, 47.575 -2.95, 47.68 -2.98, 47.68 -2.7, 47.55 -2.7, 47.54 -2.78, 47.549 -2.88',
    { hasSeaTide: true },
  ),
];

export const enclosedWaterAt = (position: LatLng): EnclosedWater | undefined =>
  ENCLOSED_WATERS.find(({ outline }) => legTouches(outline, position, position));
