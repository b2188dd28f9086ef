/*
 * Runs one real handbook server on a free loopback port over a temporary folder, and puts
 * questions to it by HTTP. The steps share that server and build on each other: the folder is
 * filled before the start, because the files are read while the server opens, and the stopped
 * status is checked last.
 */
import { mkdir, mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { RagManager } from './handbook';

test('a search finds passages of the handbook and of the sailor’s own files, and refuses an invalid question', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'handbook-'));
  await writeFile(join(folder, 'engine.md'), 'Bleed the diesel injector at the upper screw.');
  await mkdir(join(folder, 'drawer.md')); // a folder, which can't be read as a text
  const handbook = new RagManager({ port: 0, pageOrigin: 'http://page.test', folder });
  await handbook.start();
  const { state, chunks, message } = handbook.getStatus();
  expect(message[0]).toMatch(/ chunks\)\. These can't be read: drawer\.md$/);
  expect([state, (await (await fetch(`${handbook.getEndpoint()}/health`)).json()).chunks]).toEqual([
    'running',
    chunks,
  ]);
  const search = (question: unknown) =>
    fetch(`${handbook.getEndpoint()}/search`, { method: 'POST', body: JSON.stringify(question) });
  const ask = async (query: string) => (await (await search({ query, top_k: 2 })).json()).results;
  // The file has no heading, so its passage takes the file's name as section. The array must match
  // in length too: nothing else may be found.
  expect(await ask('diesel injector')).toMatchObject([{ section: 'engine.md', score: expect.any(Number) }]);
  expect(await ask('latitude noon sun')).toHaveLength(2);
  expect((await search({ query: 7 })).status).toBe(400);
  expect((await fetch(`${handbook.getEndpoint()}/search`, { method: 'POST', body: '{' })).status).toBe(400);
  await handbook.stop();
  expect(handbook.getStatus()).toMatchObject({
    state: 'stopped',
    message: ['RAG server stopped', expect.any(String)],
  });
  await rm(folder, { recursive: true });
});
