import { expect, test } from 'vitest';
import { emptySignalKSnapshot, type InstrumentSnapshot } from './instrumentSnapshot';
import { formatVesselContext } from './vesselContext';

const boat = (): InstrumentSnapshot => ({ ...emptySignalKSnapshot(), connected: true });

test('the text for the language model contains the current readings, and is empty without any', () => {
  expect(formatVesselContext(boat(), 0)).toBe('');
  const sailing: InstrumentSnapshot = {
    ...boat(),
    navigation: {
      ...boat().navigation,
      position: { latitude: -12.5, longitude: -61.25 },
      speedOverGround: 3.0867,
      headingMagnetic: 1,
    },
    environment: { ...boat().environment, depth: 3.04 },
    batteries: [{ id: 'house', name: '', voltage: null, current: null, stateOfCharge: 0.5 }],
    tanks: [
      { id: 'fuel.0', type: 'fuel', currentLevel: 0.65, capacity: null },
      { id: 'gas.0', type: 'gas', currentLevel: null, capacity: null },
    ],
    steering: { autopilotState: 'auto', rudderAngle: null },
  };
  expect(formatVesselContext(sailing, 0).split('\n').slice(0, 7)).toEqual([
    '## Live Vessel Instruments (Signal K)',
    '**Navigation**: Position (lat, lng): -12.5000, -61.2500 | SOG: 6.0 kts | HDG mag: 57°',
    '**Environment**: Depth: 3.0m',
    '**Batteries**: house 50%',
    '**Tanks**: Fuel: 65%',
    '**Autopilot**: auto',
    '',
  ]);
  expect(formatVesselContext({ ...sailing, connected: false }, 0)).toBe('');
  // The depth sounder died an hour ago.
  const seenAt = { 'environment.depth.belowTransducer': 0, 'navigation.position': 3_600_000 };
  const later = formatVesselContext({ ...sailing, seenAt }, 3_600_000);
  expect(later).toContain('-12.5000');
  expect(later).not.toContain('Depth');
});
