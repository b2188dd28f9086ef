/*
 * Runs conversions against an HTTP server on this machine, with ZIP archives built in memory and a
 * small script in place of the converter as the child process. Before each test, a new temporary
 * folder gets the script and an empty chart folder, and the server starts. `convert` requests a
 * path of that server under the fixed id "pack", so the path decides how the conversion goes. The
 * tests then compare the chart's text, the progress messages, the error and what is left in the
 * folders.
 */
import { mkdir, mkdtemp, readdir, readFile, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { EncProgress } from '../../../common/encCharts';
import { type LoopbackServer, startLoopbackServer } from '../../loopbackServer';
import { zipOf } from '../../zipOf';
import { type EncPipelines, encPipelines } from './encPipeline';

/**
 * A stand-in for the converter, which writes the list of its input files as the chart. Words such as "slow" and "bad" in a cell
 * make it slow, or make it fail.
 */
const CONVERTER = `
import { mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
const [, , cells, , folder] = process.argv;
const files = readdirSync(cells).sort();
const words = files.map((file) => readFileSync(cells + '/' + file, 'utf8')).join();
mkdirSync(folder);
writeFileSync(folder + '/pack.mbtiles.part', 'half');
console.log('["Drawing","Dessin"]');
if (words.includes('slow')) await new Promise((resolve) => setTimeout(resolve, 60_000));
if (words.includes('bad')) { console.error('{"words":["US5BAD: no cell","US5BAD : pas de cellule"]}'); process.exit(1); }
if (words.includes('silent')) process.exit(3);
writeFileSync(folder + '/pack.mbtiles', files.join());
`;

let folder: string;
let charts: string;
let server: LoopbackServer;
let pipelines: EncPipelines;
let progress: EncProgress[];

beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'pipeline-'));
  charts = join(folder, 'charts');
  // Must exist beforehand: the script's `mkdirSync` creates no parent folders, and the failure
  // tests list this folder even if no chart was begun.
  await mkdir(charts);
  await writeFile(join(folder, 'converter.mjs'), CONVERTER);
  progress = [];
  pipelines = encPipelines({
    outputFolderOf: (id) => join(charts, id),
    workFolder: join(folder, 'work'),
    converter: join(folder, 'converter.mjs'),
    onProgress: (report) => progress.push(report),
  });
  const zip = (files: Record<string, string>) => ({
    status: 200,
    body: zipOf(Object.fromEntries(Object.entries(files).map(([path, text]) => [path, Buffer.from(text)]))),
  });
  server = await startLoopbackServer(0, {
    '/pack': () =>
      zip({ 'ENC_ROOT/US/A.000': 'a', 'ENC_ROOT/US/A.001': 'update', 'ENC_ROOT/CATALOG.031': 'list' }),
    '/empty': () => zip({ 'README.txt': 'nothing' }),
    '/bad': () => zip({ 'B.000': 'bad' }),
    '/damaged': () => {
      // The checksum is 16 bytes into the archive's directory entry. Raising it by one leaves the
      // data readable, so `unpack` finds the mismatch after writing the file.
      const { status, body } = zip({ 'B.000': 'depth 20 m' });
      const checksum = body.indexOf('PK\x01\x02') + 16;
      body.writeUInt32LE(body.readUInt32LE(checksum) + 1, checksum);
      return { status, body };
    },
    '/renamed': () => {
      // The directory's name becomes "Bx000", which isn't a cell's name. A.000 alone would still
      // convert, so the failure has to come from comparing it with the name in front of the file.
      const { status, body } = zip({ 'A.000': 'a', 'B.000': 'b' });
      // The archive's index now has another name than the file itself.
      body.write('x', body.lastIndexOf('B.000') + 1);
      return { status, body };
    },
    '/huge': () => {
      const { status, body } = zip(
        Object.fromEntries(Array.from({ length: 9999 }, (_, i) => [`${i}.000`, ''])),
      );
      const nextEntry = (offset = 0) => body.indexOf('PK\x01\x02', offset);
      for (let entry = nextEntry(); entry >= 0; entry = nextEntry(entry + 1)) {
        // One below 0xffffffff, which would mean that a ZIP64 field has the size. 9999 such
        // entries declare about 43 TB.
        body.writeUInt32LE(0xffff_fffe, entry + 24); // the unpacked size
      }
      return { status, body };
    },
    '/silent': () => zip({ 'B.000': 'silent' }),
    '/slow': () => zip({ 'B.000': 'slow' }),
    // The publisher's list: a newer edition of the river chart, and an edition of another one.
    '/rivers/': () => ({
      status: 200,
      body: '<a href="Download?file=WW3_2026-01-02_0_9">new</a> <a href="Download?file=WW3_2027-01-02_0_99">other</a>',
    }),
    '/rivers/Download': ({ query }) =>
      query.file === 'WW3_2026-01-02_0_9' ? zip({ 'R.000': 'river' }) : { status: 404 },
    '/hop/': ({ path }) => {
      // The number is how many redirects lead to the pack: /hop/2 goes to /hop/1, then to /pack.
      // Five are followed, six are too many.
      const hops = Number(path.slice(5));
      return { status: 302, headers: { Location: hops > 1 ? `/hop/${hops - 1}` : '/pack' } };
    },
  });
});
afterEach(async () => {
  await server.close();
  await rm(folder, { recursive: true });
});

const convert = (path: string) =>
  pipelines.convert('pack', 'Pack', { url: `http://127.0.0.1:${server.port}${path}` });

test('a pack’s cells and updates are converted, whatever folders they lie in', async () => {
  await convert('/hop/5');
  expect(await readFile(join(charts, 'pack/pack.mbtiles'), 'utf8')).toBe('A.000,A.001');
  // A.001 is copied but not counted, hence 1/1. CATALOG.031 is dropped because there is no
  // CATALOG.000.
  expect(progress.map(({ message }) => message[0])).toEqual([
    'Downloading Pack...',
    '0.0 / ? MB (0%)',
    'Extracting .000 cells...',
    '1/1 cells',
    'Converting 1 cells...',
    'Drawing',
  ]);
  expect(await readdir(join(folder, 'work'))).toEqual([]);
});

test.each([
  ['/hop/6', 'Too many redirects'],
  ['/none', 'HTTP 404'],
  ['/empty', 'No .000 files found in ZIP'],
  ['/bad', 'US5BAD: no cell'],
  ['/damaged', 'B.000 is damaged in pack.zip'],
  ['/renamed', 'pack.zip is damaged'],
  ['/huge', 'No room'],
  ['/silent', 'Conversion failed (exit code 3)'],
])('the conversion of %s fails with "%s" and leaves no files', async (path, message) => {
  await expect(convert(path)).rejects.toThrow(message);
  // For /bad and /silent, this also covers the half-written file that the script leaves before it
  // exits.
  expect(await readdir(charts)).toEqual([]);
});

test('a cancelled conversion ends at once and leaves no files', async () => {
  const conversion = convert('/slow');
  // Attached before the waits below, so that an early rejection already has a handler.
  const failed = expect(conversion).rejects.toThrow('Cancelled');
  await expect(convert('/slow')).rejects.toThrow(/already/);
  // The script prints this after writing its partial file and then sleeps, so the cancellation
  // meets a running converter.
  await vi.waitFor(() => expect(progress.at(-1)?.message).toEqual(['Drawing', 'Dessin']));
  pipelines.cancel('pack');
  await failed;
  expect(await readdir(charts)).toEqual([]);
});

test('the newest edition of a river chart is downloaded', async () => {
  // The server answers 404 for the 2024 edition, so success means that the address was replaced.
  // The 2027 entry ends in _0_99, another stretch, and must not win by its later date.
  await convert('/rivers/Download?file=WW3_2024-05-06_0_9');
  expect(await readFile(join(charts, 'pack/pack.mbtiles'), 'utf8')).toBe('R.000');
});

test('an id that leads out of the folder is refused', async () => {
  // The id is checked before any work, because a conversion begins by deleting the folder named
  // after it.
  await expect(pipelines.convert('../pack', 'Pack', { files: [] })).rejects.toThrow(/id/);
});
