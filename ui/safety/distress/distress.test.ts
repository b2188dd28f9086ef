import { beforeEach, expect, test, vi } from 'vitest';
import { isNmeaSentence } from '../../../common/nmea';
import { startEachTestAt, startProgram } from '../programForTests';
import { distressSentences, formatDscPosition } from './distressSentences';
import { placeToCall } from './placeToCall';

const at = Date.parse('2026-06-13T09:07:05.400Z');
const ship = { mmsi: '227123450', vesselName: 'Éole 2' };
const body = (sentence: string) => sentence.slice(1, sentence.indexOf('*'));

test('a call tells place, time, ship and distress as radios read them', () => {
  const sentences = distressSentences(ship, 'fire', { lat: -33.5, lng: 151.25, at });
  expect(sentences.map(body)).toEqual([
    'GPRMC,090705.00,A,3330.0000,S,15115.0000,E,0.0,0.0,130626,,,A',
    'CDDSC,12,2271234500,12,00,00,2333015115,0907,,,S,E',
    'CDDSE,1,1,A,2271234500,04,EOLE 2',
  ]);
  expect(sentences.every((text) => text.endsWith('\r\n') && isNmeaSentence(text.trimEnd()))).toBe(true);
});

test('without a name no second sentence is announced', () => {
  const call = distressSentences({ ...ship, vesselName: '' }, 'manOverboard', { lat: 0, lng: 0, at });
  expect(call.slice(1).map(body)).toEqual(['CDDSC,12,2271234500,12,10,00,0000000000,0907,,,S,']);
});

test.each([
  ['Étoile', 'ETOILE'],
  ['Ægir’s Sœur Straße Ø', 'AEGIRS SOEUR STRASSE'],
])('%s is called %s', (vesselName, name) => {
  const [, , named = ''] = distressSentences({ ...ship, vesselName }, 'fire', { lat: 0, lng: 0, at });
  expect(body(named)).toBe(`CDDSE,1,1,A,2271234500,04,${name}`);
});

test.each([
  [{ lat: 43.999999999, lng: -5.5 }, '1440000530'], // no sixty minutes, and not one minute too few
  [{ lat: 43.2, lng: 5.3 }, '0431200518'], // 0.2 × 60 is 11.999… in the computer
  [{ lat: -0.5, lng: -179.99 }, '3003017959'],
])('%j is called %s', (place, call) => expect(formatDscPosition(place)).toBe(call));

/** A port that was allowed before, and what is written to it. */
function plugIn({ failsAfter = Number.POSITIVE_INFINITY } = {}) {
  const written: string[] = [];
  const port = {
    writable: new WritableStream<Uint8Array>({
      write(bytes) {
        if (written.length >= failsAfter) throw new Error('The device has been lost');
        written.push(new TextDecoder().decode(bytes));
      },
    }),
    open: vi.fn(async () => {}),
    close: async () => {},
    getInfo: () => ({ usbVendorId: 1027 }),
    addEventListener: () => {},
  };
  const requestPort = vi.fn(async () => port);
  vi.stubGlobal('navigator', { serial: { getPorts: async () => [port], requestPort } });
  return { written, port, requestPort };
}

const kept = startEachTestAt('2026-06-13T09:07:05.400Z');
beforeEach(() => {
  const port = { usbVendorId: 1027 };
  kept().set('brivanta-vhf-dsc', JSON.stringify({ ...ship, baudRate: 4800, port }));
});

async function start() {
  const program = await startProgram();
  const dsc = await import('./useVhfDsc');
  program.boatGoes(5, 43, 7);
  return { ...program, ...dsc, state: dsc.useVhfDsc.getState };
}

test('held for three seconds, the known port is opened without a question and gets three times the same call', async () => {
  const { written, port, requestPort } = plugIn();
  const { startHold, state } = await start();
  startHold('sinking');
  await vi.advanceTimersByTimeAsync(5000);
  const call = distressSentences(ship, 'sinking', { lat: 43, lng: 7, at });
  expect(written).toEqual([...call, ...call, ...call]);
  expect(port.open).toHaveBeenCalledWith({ baudRate: 4800 });
  expect(requestPort).not.toHaveBeenCalled();
  expect(state()).toMatchObject({ status: 'ok', message: { values: { age: '0 s' } } });
});

test('without a fix the last true place is called, with its time; after a day there is none', async () => {
  const { written } = plugIn();
  const { startHold, state } = await start();
  const { vhfDsc } = await import('../texts');
  await vi.advanceTimersByTimeAsync(2 * 3_600_000);
  startHold('sinking');
  await vi.advanceTimersByTimeAsync(5000);
  expect(written.slice(0, 3)).toEqual(distressSentences(ship, 'sinking', { lat: 43, lng: 7, at }));
  expect(state()).toMatchObject({
    status: 'ok',
    message: { text: vhfDsc.writtenOld, values: { age: '2h' } },
  });
  await vi.advanceTimersByTimeAsync(22 * 3_600_000);
  startHold('sinking');
  await vi.advanceTimersByTimeAsync(5000);
  expect(written.length).toBe(9);
});

test.each([
  { why: 'a guess of this computer that is coarser than the boat is fast', accuracyM: 3000, is: 43 },
  { why: 'a better one', accuracyM: 100, is: 44 },
])('the last fix beside $why', ({ accuracyM, is }) => {
  const fix = { lat: 43, lng: 7, at: at - 300_000 };
  const reckoned = { ...fix, fix, steeredAt: at, speedKn: 5, blindNm: 0 };
  const position = { lat: 44, lng: 7, at, source: 'device', accuracyM } as const;
  expect(placeToCall({ position }, reckoned, at)?.lat).toBe(is);
});

test('a press counts by its own times, however late a busy computer hears of its end', async () => {
  const { written } = plugIn();
  const { startHold, endHold } = await start();
  const press = performance.now();
  startHold('fire', press);
  await vi.advanceTimersByTimeAsync(3100);
  endHold(press + 2900);
  await vi.advanceTimersByTimeAsync(5000);
  expect(written).toEqual([]);
  const next = performance.now();
  startHold('fire', next);
  await vi.advanceTimersByTimeAsync(3100);
  endHold(next + 3001);
  await vi.advanceTimersByTimeAsync(5000);
  expect(written.length).toBe(9);
});

test('let go early, or in a demonstration, nothing is written', async () => {
  const { written } = plugIn();
  const { startHold, endHold, demonstrate, state } = await start();
  startHold('fire');
  await vi.advanceTimersByTimeAsync(2900);
  endHold();
  await vi.advanceTimersByTimeAsync(5000);
  expect(state()).toMatchObject({ status: 'idle', hold: null, message: null });
  demonstrate(true);
  startHold('fire');
  await vi.advanceTimersByTimeAsync(5000);
  expect(written).toEqual([]);
  expect(state()).toMatchObject({ status: 'idle', isRefused: true });
});

test('of two ports that look the same none gets the call', async () => {
  const { written, port } = plugIn();
  vi.stubGlobal('navigator', { serial: { getPorts: async () => [port, { ...port }] } });
  const { startHold, state } = await start();
  startHold('fire');
  await vi.advanceTimersByTimeAsync(5000);
  expect([written, state().status]).toEqual([[], 'error']);
});

test.each([
  { failsAfter: 1, says: 'writeFailed' },
  { failsAfter: 2, says: 'partlyWritten' },
  { failsAfter: 4, says: 'partlyWritten' },
] as const)('a cable that is pulled out after $failsAfter sentences: $says', async ({ failsAfter, says }) => {
  const { written } = plugIn({ failsAfter });
  const { startHold, state } = await start();
  const { vhfDsc } = await import('../texts');
  startHold('fire');
  await vi.advanceTimersByTimeAsync(5000);
  expect([written.length, state().written.length]).toEqual([failsAfter, failsAfter]);
  expect(state()).toMatchObject({ status: 'error', message: { text: vhfDsc[says] } });
});

test('a radio that is unplugged is told as such', async () => {
  plugIn();
  vi.stubGlobal('navigator', { serial: { getPorts: async () => [] } });
  const { startHold, state } = await start();
  const { vhfDsc } = await import('../texts');
  startHold('fire');
  await vi.advanceTimersByTimeAsync(5000);
  expect(state()).toMatchObject({ status: 'error', message: { text: vhfDsc.unplugged } });
});
