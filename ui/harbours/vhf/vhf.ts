import type { LatLng } from '../../../common/sphere';
import { defineTexts, type Text } from '../../core/i18n/texts';

/** The VHF section of a port's page. */
export const vhf = defineTexts({
  title: ['VHF Frequencies', 'Fréquences VHF'],
  port: ['Port channels', 'Canaux du port'],
  fromOsm: ['From its record in OpenStreetMap', 'D’après sa fiche OpenStreetMap'],
  rescue: ['Rescue / CROSS', 'Secours / CROSS'],
  weather: ['Weather broadcasts', 'Bulletins météo'],
  distress: ['distress', 'détresse'],
  standard: ['Standard maritime VHF channels...', 'Canaux VHF maritimes standards...'],
});

const uses = defineTexts({
  distress: ['Distress, safety & calling', 'Détresse, sécurité et appel'],
  dsc: ['DSC distress & safety (automated)', 'ASN détresse et sécurité (automatique)'],
  bridge: ['Bridge-to-bridge navigation safety', 'Sécurité navigation pont-à-pont'],
  ships: ['Inter-ship safety', 'Sécurité inter-navires'],
  calling: ['Secondary calling / port operations', 'Appel secondaire / opérations portuaires'],
  common: ['Port operations (common)', 'Opérations portuaires (courant)'],
  vts: ['Port operations / VTS', 'Opérations portuaires / STM'],
  smallCraft: ['Small craft safety (UK)', 'Sécurité plaisance (UK)'],
  working: ['Inter-ship working', 'Travail inter-navires'],
});

export const STANDARD_VHF_CHANNELS: readonly (readonly [channel: number, use: Text])[] = [
  [16, uses.distress],
  [70, uses.dsc],
  [13, uses.bridge],
  [6, uses.ships],
  [9, uses.calling],
  [10, uses.common],
  [12, uses.vts],
  [14, uses.vts],
  [67, uses.smallCraft],
  [72, uses.working],
  [77, uses.working],
];

/**
 * Returns the rescue centre (CROSS) for a position in mainland France or Corsica. Each centre is in charge of one stretch of
 * coast. A position is "past" a cape if it lies beyond it on the way from Belgium to Spain.
 */
function centreOfMainland({ lat, lng }: LatLng): string {
  if (lat < 44 && lng > 2.5) return 'CROSS La Garde';
  const isPastAntifer = lat < 49.68 || lng < 0.16;
  if (!isPastAntifer) return 'CROSS Gris-Nez';
  // The boundary is Mont-Saint-Michel: the coast of Normandy runs north from there, that of Brittany west.
  if (lng > -1.51 && lat > 48.5) return 'CROSS Jobourg';
  if (lng > -2 && lat > 48.75) return 'CROSS Jobourg';
  const isPastPenmarch = lat < 48.05 && lng > -4.37;
  return isPastPenmarch || lat < 47.8 ? 'CROSS Étel' : 'CROSS Corsen';
}

/** Returns the French rescue centre for a position, or null if none is known. */
export function rescueCentreAt(position: LatLng, country: string | undefined): string | null {
  switch (country) {
    case 'FR':
    case 'MC':
      return centreOfMainland(position);
    case 'GP':
    case 'MQ':
    case 'GF':
    case 'BL':
    case 'MF':
      return 'CROSS Antilles-Guyane';
    case 'PF':
      return 'MRCC Papeete';
    case 'RE':
    case 'YT':
      return 'CROSS Réunion';
    case 'NC':
      return 'MRCC Nouméa';
    default:
      return null;
  }
}

const weather = defineTexts({
  france: ['On 79 or 80, after an announcement on 16', 'Sur le 79 ou le 80, après une annonce sur le 16'],
  italy: ['Continuously on 68', 'En continu sur le 68'],
  kingdom: [
    'By the Coastguard, after an announcement on 16 that names the channel',
    'Par les garde-côtes, après une annonce sur le 16 qui donne le canal',
  ],
  states: [
    'Continuously on the WX channels; by the Coast Guard on 22A, after a call on 16',
    'En continu sur les canaux WX ; par les garde-côtes sur le 22A, après un appel sur le 16',
  ],
});

/** Returns on which channels a country broadcasts the weather, or null where that isn't known. */
export function weatherBroadcastIn(country: string | undefined): Text | null {
  if (country === 'FR' || country === 'MC') return weather.france;
  if (country === 'IT') return weather.italy;
  if (country === 'GB') return weather.kingdom;
  return country === 'US' || country === 'PR' || country === 'VI' ? weather.states : null;
}
