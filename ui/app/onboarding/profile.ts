import * as v from 'valibot';
import type { LatLng } from '../../../common/sphere';
import type { OverlayKey } from '../../core/session/overlays';

/** The answers to the questions of the first start. */
export const OnboardingProfile = v.object({
  boatType: v.picklist(['sail-mono', 'sail-cat', 'motor', 'other']),
  boatLength: v.picklist(['small', 'medium', 'large', 'xlarge']),
  cruisingZone: v.picklist(['atlantic', 'mediterranean', 'pacific', 'indian', 'worldwide']),
  experience: v.picklist(['beginner', 'intermediate', 'advanced']),
});
export type OnboardingProfile = v.InferOutput<typeof OnboardingProfile>;

/** The program's first settings, which are derived from the answers. */
export interface OnboardingSettings {
  /** Index of a built-in polar; -1 for none. */
  polarIndex: number;
  overlays: OverlayKey[];
  mapCenter: LatLng;
  mapZoom: number;
  /** Two coasts, at equal distances from the centre. A small window zooms out until it shows both. */
  coasts: [west: LatLng, east: LatLng];
}

interface ZoneView extends LatLng {
  zoom: number;
  /** Degrees of longitude from the centre to the coasts at both sides. */
  toCoasts: number;
}

const ZONE_VIEWS: Record<OnboardingProfile['cruisingZone'], ZoneView> = {
  atlantic: { lat: 25, lng: -40, zoom: 4, toCoasts: 26 }, // the Antilles and Africa
  mediterranean: { lat: 38, lng: 15, zoom: 5, toCoasts: 8 }, // Sardinia and Greece
  pacific: { lat: -10, lng: -170, zoom: 4, toCoasts: 25 }, // the Solomon Islands and Tahiti
  indian: { lat: -10, lng: 70, zoom: 4, toCoasts: 24 }, // Madagascar and Sumatra
  worldwide: { lat: 15, lng: -30, zoom: 3, toCoasts: 35 }, // the Antilles and Africa
};

/** Index of the built-in polar "Small Cruiser 32ft", the slowest. */
const SMALL_CRUISER = 2;

/** Index of the built-in polar for each type of boat. */
const POLARS: Record<OnboardingProfile['boatType'], number> = {
  'sail-mono': 0,
  'sail-cat': SMALL_CRUISER, // no built-in polar is a catamaran's, and a faster one would promise her too much
  motor: -1,
  other: -1,
};

export function recommendedLayersForProfile({ cruisingZone, experience }: OnboardingProfile): OverlayKey[] {
  const layers: OverlayKey[] = ['showForecast'];
  if (experience === 'beginner') layers.push('showHarbours', 'showSeaMarks');
  if (cruisingZone === 'atlantic' || cruisingZone === 'worldwide')
    layers.push('showCurrents', 'showWindRoses');
  if (cruisingZone === 'mediterranean') layers.push('showSeaMarks', 'showHarbours');
  if (experience === 'advanced') layers.push('showWindRoses', 'showCurrents', 'showGaleZones');
  return [...new Set(layers)];
}

export function settingsFromOnboardingProfile(profile: OnboardingProfile): OnboardingSettings {
  const { boatType, boatLength, cruisingZone } = profile;
  const { lat, lng, zoom, toCoasts } = ZONE_VIEWS[cruisingZone];
  return {
    polarIndex: boatType === 'sail-mono' && boatLength === 'small' ? SMALL_CRUISER : POLARS[boatType],
    overlays: recommendedLayersForProfile(profile),
    mapCenter: { lat, lng },
    mapZoom: zoom,
    coasts: [
      { lat, lng: lng - toCoasts },
      { lat, lng: lng + toCoasts },
    ],
  };
}
