import { expect, test, vi } from 'vitest';
import { applySignalKDelta } from '../../onboard/signalk/applySignalKDelta';
import { emptySignalKSnapshot } from '../../onboard/signalk/instrumentSnapshot';
import { startEachTestAt, startProgram } from '../../safety/programForTests';

// On a sea without land, whose loading takes seconds.
vi.mock('../../geo/land/loadLand', () => ({ ensureLandLoaded: () => new Promise(() => {}) }));

startEachTestAt('2026-06-13T23:41:07Z');

const METRE = 1 / 111_195; // of latitude, in degrees

/** The whole way from the receivers to the alarms. `report` gives the metres north of 43° N, and the knots, by the receiver. */
async function start() {
  const program = await startProgram();
  vi.stubGlobal('navigator', {});
  const [{ useInstruments }, { useSignalK }, { openBoat }] = await Promise.all([
    import('../../onboard/signalk/useInstruments'),
    import('../../onboard/signalk/useSignalK'),
    import('../../onboard/ship/openBoat'),
  ]);
  useSignalK.setState({ configured: true, status: 'connected' });
  let readings = emptySignalKSnapshot();
  openBoat();
  const report = (receivers: Record<string, [metres: number, knots: number]>) => {
    const updates = Object.entries(receivers).map(([$source, [metres, knots]]) => ({
      $source,
      values: [
        { path: 'navigation.position', value: { latitude: 43 + metres * METRE, longitude: 7 } },
        { path: 'navigation.speedOverGround', value: knots / 1.944 },
        { path: 'navigation.courseOverGroundTrue', value: 0 },
        { path: 'navigation.headingTrue', value: 0 },
      ],
    }));
    readings = applySignalKDelta(readings, { updates });
    useInstruments.setState({ data: { ...readings, connected: true } });
    vi.advanceTimersByTime(1000);
  };
  return { ...program, report };
}

test('a receiver that hangs under way wakes the crew within two minutes, and the boat is reckoned on from there', async () => {
  const { report, sounds } = await start();
  const { setOverlay } = await import('../../core/session/overlays');
  const { useReckoning } = await import('../../core/session/useReckoning');
  const { openReckoning } = await import('../../course/reckoning/openReckoning');
  const { useAisVessels } = await import('../ais/useAisVessels');
  const { openCollisionWatch } = await import('./collisionWatch');
  setOverlay('showCPATCPA', true);
  openReckoning();
  openCollisionWatch();
  const metresAt = (second: number) => (second * 6) / 1.944;
  for (let second = 0; second < 300; second++) {
    useAisVessels.setState({ heardAt: Date.now() });
    report({ gps: [metresAt(second), 6] });
  }
  expect(sounds()).toBeNull();
  for (let second = 300; second < 380; second++) report({ gps: [metresAt(300), 6] });
  const reckonedM = ((useReckoning.getState().reckoned?.lat ?? 0) - 43) / METRE;
  expect(Math.abs(reckonedM - metresAt(380))).toBeLessThan(10);
  for (let second = 380; second < 420; second++) report({ gps: [metresAt(300), 6] });
  expect(sounds()).toBe('collision-blind');
});

test('while one of two receivers hangs at the place of the anchor, the alarm rings for a boat that drags', async () => {
  const { report, sounds } = await start();
  const { dropAnchor, openAnchorAlarm, useAnchorAlarm } = await import('../../safety/anchor/useAnchorAlarm');
  report({ gps: [0, 0], plotter: [0, 0] });
  openAnchorAlarm();
  dropAnchor(43, 7, 50);
  const swingM = (second: number) => 20 * Math.sin(second / 50);
  for (let second = 0; second < 600; second++) report({ plotter: [swingM(second), 0.3], gps: [3, 0] });
  for (let second = 0; second < 120; second++) report({ gps: [3, 0] }); // the plotter is off, and the boat lies still
  expect(sounds()).toBeNull();
  for (let second = 0; second <= 300; second++) report({ plotter: [second / 2, 1], gps: [3, 0] });
  expect([sounds(), Math.round(useAnchorAlarm.getState().currentDistance ?? 0)]).toEqual([
    'anchor-drags',
    150,
  ]);
  for (let second = 0; second < 90; second++) report({ gps: [3, 0] }); // the working one has failed, too
  expect(sounds()).toBe('anchor-drags');
});
