/*
 * Checks the settings derived from three profiles, chosen to reach the special cases of polar,
 * layers and zoom.
 */
import { expect, test } from 'vitest';
import { type OnboardingProfile, settingsFromOnboardingProfile } from './profile';

test.each<{ profile: OnboardingProfile; polarIndex: number; overlays: string[]; zoom: number }>([
  {
    profile: {
      boatType: 'sail-cat',
      boatLength: 'large',
      cruisingZone: 'mediterranean',
      experience: 'beginner',
    },
    polarIndex: 2, // the slowest
    overlays: ['showForecast', 'showHarbours', 'showSeaMarks'],
    zoom: 5,
  },
  {
    profile: { boatType: 'motor', boatLength: 'small', cruisingZone: 'worldwide', experience: 'advanced' },
    polarIndex: -1, // none
    overlays: ['showForecast', 'showCurrents', 'showWindRoses', 'showGaleZones'],
    zoom: 3,
  },
  {
    profile: {
      boatType: 'sail-mono',
      boatLength: 'small',
      cruisingZone: 'pacific',
      experience: 'intermediate',
    },
    polarIndex: 2,
    overlays: ['showForecast'],
    zoom: 4,
  },
])(
  'the first settings for a $profile.experience sailor ($profile.boatType, $profile.cruisingZone)',
  ({ profile, zoom, ...expected }) => {
    // `expected` holds the polar and the layers. Arrays must match in full and in order: the first
    // row's beginner and Mediterranean rules both add harbours and sea marks, which appear once,
    // in the beginner's order. The centre and coasts aren't compared.
    expect(settingsFromOnboardingProfile(profile)).toMatchObject({ ...expected, mapZoom: zoom });
  },
);
