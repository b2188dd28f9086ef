import { expect, test, vi } from 'vitest';
import { radToDeg } from '../../../common/angles';
import { headingOf } from './instrumentSnapshot';
import { FakeSocket } from './socketForTests';
import { useSignalK } from './useSignalK';

// Variations of the World Magnetic Model of 2025, in whole degrees.
test.each([
  { place: 'Auckland', latitude: -36.8, longitude: 174.8, sent: null, heading: 110 },
  { place: 'Cape Town', latitude: -33.9, longitude: 18.4, sent: null, heading: 63 },
  { place: 'a boat that sends 5° east', latitude: -33.9, longitude: 18.4, sent: 5, heading: 95 },
])(
  'a magnetic heading of 90° is $heading° true for $place',
  async ({ latitude, longitude, sent, heading }) => {
    vi.useFakeTimers({ now: Date.parse('2026-06-13T12:00Z') });
    vi.stubGlobal('fetch', async () => Promise.reject(new Error('refused')));
    FakeSocket.install();
    useSignalK.setState({ endpoint: 'boat:3000' });
    useSignalK.getState().reconnect();
    await vi.advanceTimersByTimeAsync(0);
    const [socket] = FakeSocket.opened;
    socket?.open();
    const values = [
      { path: 'navigation.position', value: { latitude, longitude } },
      { path: 'navigation.headingMagnetic', value: Math.PI / 2 },
      ...(sent === null ? [] : [{ path: 'navigation.magneticVariation', value: (sent * Math.PI) / 180 }]),
    ];
    const send = () => socket?.say({ updates: [{ timestamp: new Date().toISOString(), values }] });
    send();
    await vi.dynamicImportSettled(); // the magnetic model
    send();
    const { data } = useSignalK.getState();
    expect(Math.round(radToDeg((data && headingOf(data.navigation)) ?? 0))).toBe(heading);
    useSignalK.setState({ endpoint: '' });
    useSignalK.getState().reconnect();
    vi.useRealTimers();
  },
);
