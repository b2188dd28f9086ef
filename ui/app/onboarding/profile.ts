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
}

const ZONE_VIEWS: Record<OnboardingProfile['cruisingZone'], LatLng & { zoom: number }> = {
  atlantic: { lat: 25, lng: -40, zoom: 4 },
  mediterranean: { lat: 38, lng: 15, zoom: 5 },
  pacific: { lat: -10, lng: -170, zoom: 4 },
  indian: { lat: -10, lng: 70, zoom: 4 },
  worldwide: { lat: 15, lng: -30, zoom: 3 },
};

/** Index of the built-in polar for each type of boat. */
const POLARS: Record<OnboardingProfile['boatType'], number> = {
  'sail-mono': 0,
  'sail-cat': 1,
  motor: -1,
  other: -1,
};
/** Index of the built-in polar for a monohull under 9 m. */
const SMALL_MONOHULL = 2;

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
  const { lat, lng, zoom } = ZONE_VIEWS[cruisingZone];
  return {
    polarIndex: boatType === 'sail-mono' && boatLength === 'small' ? SMALL_MONOHULL : POLARS[boatType],
    overlays: recommendedLayersForProfile(profile),
    mapCenter: { lat, lng },
    mapZoom: zoom,
  };
}
