/*
 * Tests distress calls from the text of the sentences to the bytes that reach a serial port. The
 * first tests, and the one that compares two positions, call pure functions. The others replace
 * the browser's ports with `plugIn` where they need one, load the program with `start`, and move a
 * fake clock through the hold and the writing. Stored settings and ports must be in place before
 * `start`, which imports the store only then.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { isNmeaSentence } from '../../../common/nmea';
import { startEachTestAt, startProgram } from '../programForTests';
import { distressSentences, formatDscPosition } from './distressSentences';
import { positionForCall } from './positionForCall';

/**
 * The same instant as the clock's start below, so it is also the time of the position that `start`
 * reports. Its 400 ms are cut off in the sentences: 090705.00.
 */
const measuredAtMs = Date.parse('2026-06-13T09:07:05.400Z');
const ship = { mmsi: '227123450', vesselName: 'Éole 2' };
/**
 * Cuts off the first character, the checksum and the line end, so that the fields can be compared
 * alone.
 */
const body = (sentence: string) => sentence.slice(1, sentence.indexOf('*'));

test('a call contains position, time, ship and nature of distress in the fields that radios expect', () => {
  const sentences = distressSentences(ship, 'fire', { lat: -33.5, lng: 151.25, at: measuredAtMs });
  // The position; the call, with 00 for fire and the position again, whose first digit 2 means south-east; the ship's name.
  expect(sentences.map(body)).toEqual([
    'GPRMC,090705.00,A,3330.0000,S,15115.0000,E,0.0,0.0,130626,,,A',
    'CDDSC,12,2271234500,12,00,00,2333015115,0907,,,S,E',
    'CDDSE,1,1,A,2271234500,04,EOLE 2',
  ]);
  // Checks what `body` removed: the checksum and the line end.
  expect(sentences.every((text) => text.endsWith('\r\n') && isNmeaSentence(text.trimEnd()))).toBe(true);
});

test('a ship without a name has no DSE sentence', () => {
  const call = distressSentences({ ...ship, vesselName: '' }, 'manOverboard', {
    lat: 0,
    lng: 0,
    at: measuredAtMs,
  });
  // Latitude and longitude 0 count as north and east, so the quadrant is 0. The empty last field
  // announces no further sentence.
  expect(call.slice(1).map(body)).toEqual(['CDDSC,12,2271234500,12,10,00,0000000000,0907,,,S,']);
});

// Capitals turn ß into SS, and the apostrophe is dropped. "AEGIRS SOEUR STRASSE" is exactly 20
// characters long, so the final Ø, spelled O, falls to the limit.
test.each([
  ['Étoile', 'ETOILE'],
  ['Ægir’s Sœur Straße Ø', 'AEGIRS SOEUR STRASSE'],
])('the ship %s is named %s in the call', (vesselName, name) => {
  const [, , nameSentence = ''] = distressSentences({ ...ship, vesselName }, 'fire', {
    lat: 0,
    lng: 0,
    at: measuredAtMs,
  });
  expect(body(nameSentence)).toBe(`CDDSE,1,1,A,2271234500,04,${name}`);
});

// The first digit adds 2 for south and 1 for west. Minutes are cut, not rounded: 179.99° is 179°
// 59.4', written 17959.
test.each([
  [{ lat: 43.999999999, lng: -5.5 }, '1440000530'], // 44° 00', not 43° 60' or 43° 59'
  [{ lat: 43.2, lng: 5.3 }, '0431200518'], // 0.2 × 60 gives 11.999… in floating point
  [{ lat: -0.5, lng: -179.99 }, '3003017959'],
])('the position %j is %s in the call', (position, field) => expect(formatDscPosition(position)).toBe(field));

/**
 * Stubs a port that the page already has permission to open. Returns the port, and the texts that are written to it.
 */
function plugIn({ failsAfter = Number.POSITIVE_INFINITY } = {}) {
  const written: string[] = [];
  const port = {
    writable: new WritableStream<Uint8Array>({
      write(bytes) {
        // With `failsAfter` 1 the first write succeeds and the second throws. That breaks the
        // stream for good, so later writes fail too.
        if (written.length >= failsAfter) throw new Error('The device has been lost');
        // One entry for each write. The tests can count sentences because each is written
        // separately.
        written.push(new TextDecoder().decode(bytes));
      },
    }),
    open: vi.fn(async () => {}),
    close: async () => {},
    getInfo: () => ({ usbVendorId: 1027 }),
    addEventListener: () => {},
  };
  // A spy, to prove that the browser's list of ports stays closed. The stub below replaces the
  // whole `navigator`, so there are no locks either, and `lockPorts` returns true at once.
  const requestPort = vi.fn(async () => port);
  vi.stubGlobal('navigator', { serial: { getPorts: async () => [port], requestPort } });
  return { written, port, requestPort };
}

const storage = startEachTestAt('2026-06-13T09:07:05.400Z');
// The vendor id must equal the one from `getInfo` in `plugIn`, or `findRadio` would report the
// radio as unplugged.
beforeEach(() => {
  const port = { usbVendorId: 1027 };
  storage().set('brivanta-vhf-dsc', JSON.stringify({ ...ship, baudRate: 4800, port }));
});

async function start() {
  const program = await startProgram();
  const dsc = await import('./useVhfDsc');
  // Gives the position 43, 7 that the expected calls contain. `state` is a function, so each use
  // reads the current state.
  program.boatGoes(5, 43, 7);
  return { ...program, ...dsc, state: dsc.useVhfDsc.getState };
}

test('after a hold of three seconds the call is written three times to the known port, without asking the sailor', async () => {
  const { written, port, requestPort } = plugIn();
  const { startHold, endHold, state } = await start();
  startHold('sinking');
  // Long enough for the hold of three seconds and all three repeats.
  await vi.advanceTimersByTimeAsync(5000);
  const call = distressSentences(ship, 'sinking', { lat: 43, lng: 7, at: measuredAtMs });
  expect(written).toEqual([...call, ...call, ...call]);
  expect(port.open).toHaveBeenCalledWith({ baudRate: 4800 });
  expect(requestPort).not.toHaveBeenCalled();
  expect(state()).toMatchObject({ status: 'ok', message: { values: { age: '0 s' } } });
  startHold('sinking');
  endHold();
  expect(state()).toMatchObject({ isReleasedEarly: true, message: null }); // this press has sent nothing
});

// What the panel has wins over settings and log. Two numbers in the settings don't tell which is
// the ship's own, so the MMSI stays empty.
test.each([
  { panel: ship, settings: '235000001', log: 'Odyssey', called: ship },
  { panel: {}, settings: '235000001', log: 'Odyssey', called: { mmsi: '235000001', vesselName: 'Odyssey' } },
  { panel: {}, settings: '235000001, 235000002', log: '', called: { mmsi: '', vesselName: '' } },
])(
  'with $panel in the panel, "$settings" in the settings and "$log" in the log a call names $called',
  async (test) => {
    storage().set('brivanta-vhf-dsc', JSON.stringify(test.panel));
    storage().set('brivanta-own-mmsi', test.settings);
    storage().set('brivanta-official-log-vessel', JSON.stringify({ name: test.log }));
    const { callingShip, state } = await start();
    expect(callingShip(state().config)).toEqual(test.called);
  },
);

test('without a fix the call reports the last position with its time; after a day no call is made', async () => {
  const { written } = plugIn();
  const { startHold, state } = await start();
  const { vhfDsc } = await import('../texts');
  // No new position arrives in these two hours. The call must still give the time of measurement,
  // not that of the call.
  await vi.advanceTimersByTimeAsync(2 * 3_600_000);
  startHold('sinking');
  await vi.advanceTimersByTimeAsync(5000);
  expect(written.slice(0, 3)).toEqual(
    distressSentences(ship, 'sinking', { lat: 43, lng: 7, at: measuredAtMs }),
  );
  expect(state()).toMatchObject({
    status: 'ok',
    message: { text: vhfDsc.writtenOld, values: { age: '2h' } },
  });
  // Together with the two hours before, the position is now over 24 hours old, beyond the limit of
  // 23.5.
  await vi.advanceTimersByTimeAsync(22 * 3_600_000);
  startHold('sinking');
  await vi.advanceTimersByTimeAsync(5000);
  expect(written.length).toBe(9); // only the first call: three sentences, written three times
});

test.each([
  { reported: 'the older fix', accuracyM: 3000, lat: 43 },
  { reported: 'the newer position', accuracyM: 100, lat: 44 },
])('with a newer position accurate to $accuracyM m, a call reports $reported', ({ accuracyM, lat }) => {
  // The fix is 300 s older, so its possible error is 300 × `FAST_MPS` metres. The newer position
  // has only its inaccuracy. Both rows hold while the product lies between 100 and 3000 m.
  const fix = { lat: 43, lng: 7, at: measuredAtMs - 300_000 };
  const reckoned = { ...fix, fix, steeredAt: measuredAtMs, speedKn: 5, blindNm: 0 };
  const position = { lat: 44, lng: 7, at: measuredAtMs, source: 'device', accuracyM } as const;
  expect(positionForCall({ position }, reckoned, measuredAtMs)?.lat).toBe(lat);
});

test('a hold is measured by the times of the events, even if a busy computer handles them late', async () => {
  const { written } = plugIn();
  const { startHold, endHold } = await start();
  const press = performance.now();
  startHold('fire', press);
  await vi.advanceTimersByTimeAsync(3100);
  // The release is handled 3.1 s after the press but happened after 2.9 s, so it must still stop
  // the call. Sending therefore can't start the moment three seconds have passed.
  endHold(press + 2900);
  await vi.advanceTimersByTimeAsync(5000);
  expect(written).toEqual([]);
  const next = performance.now();
  startHold('fire', next);
  await vi.advanceTimersByTimeAsync(3100);
  endHold(next + 3001);
  await vi.advanceTimersByTimeAsync(5000);
  expect(written.length).toBe(9); // three sentences, written three times
});

test('nothing is written after an early release, or in a demonstration', async () => {
  const { written } = plugIn();
  const { startHold, endHold, demonstrate, state } = await start();
  startHold('fire');
  await vi.advanceTimersByTimeAsync(2900);
  endHold();
  // Waits past the full hold, to show that no timer is left that would still send the call.
  await vi.advanceTimersByTimeAsync(5000);
  expect(state()).toMatchObject({ status: 'idle', hold: null, message: null });
  demonstrate(true);
  startHold('fire');
  await vi.advanceTimersByTimeAsync(5000);
  expect(written).toEqual([]);
  expect(state()).toMatchObject({ status: 'idle', isRefused: true });
});

test('no call is written if two ports could be the radio’s', async () => {
  const { written, port } = plugIn();
  // The copy is another object with the same ids but shares the stream, so a write to either port
  // would appear in `written`.
  vi.stubGlobal('navigator', { serial: { getPorts: async () => [port, { ...port }] } });
  const { startHold, state } = await start();
  startHold('fire');
  await vi.advanceTimersByTimeAsync(5000);
  expect([written, state().status]).toEqual([[], 'error']);
});

test.each([
  { failsAfter: 1, message: 'writeFailed' }, // the first sentence has only the position
  { failsAfter: 2, message: 'partlyWritten' }, // the radio may have made the call
  { failsAfter: 4, message: 'partlyWritten' },
] as const)(
  'a cable unplugged after $failsAfter sentences shows the message $message',
  async ({ failsAfter, message }) => {
    const { written } = plugIn({ failsAfter });
    const { startHold, state } = await start();
    const { vhfDsc } = await import('../texts');
    startHold('fire');
    await vi.advanceTimersByTimeAsync(5000);
    // The store must count only the sentences that the port accepted. Four means one complete call
    // and the position of its first repeat.
    expect([written.length, state().written.length]).toEqual([failsAfter, failsAfter]);
    expect(state()).toMatchObject({ status: 'error', message: { text: vhfDsc[message] } });
  },
);

test('a call to an unplugged radio fails with that reason', async () => {
  plugIn();
  // The stored settings still name the adapter, but the page no longer finds its port.
  vi.stubGlobal('navigator', { serial: { getPorts: async () => [] } });
  const { startHold, state } = await start();
  const { vhfDsc } = await import('../texts');
  startHold('fire');
  await vi.advanceTimersByTimeAsync(5000);
  expect(state()).toMatchObject({ status: 'error', message: { text: vhfDsc.unplugged } });
});
