/*
 * Takes the model manager through offer, download, installation, start and stop, with a loopback
 * server as the publisher and a small script as the model's server. Before each test a temporary
 * folder gets a real tar archive of that script and its library, which the loopback server offers
 * beside a few bytes as the model. `manager` builds the manager on that folder, and the tests then
 * read its status and the files it leaves. Afterwards the manager is stopped first, since its
 * program runs from the folder that is deleted last.
 */
import { execFile } from 'node:child_process';
import { createHash } from 'node:crypto';
import { chmod, mkdir, mkdtemp, readdir, readFile, readlink, rm, symlink, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { promisify } from 'node:util';
import { afterEach, beforeEach, expect, test } from 'vitest';
import type { LlmServerStatus } from '../../common/llmServer';
import { type LoopbackServer, startLoopbackServer } from '../loopbackServer';
import { openSettings } from '../store';
import { LlmManager } from './llmManager';
import { getModelConfig } from './llmProfile';

/** A stand-in for llama-server: reports that it is healthy, and writes its arguments to a file beside the model. */
const SERVER = `#!${process.execPath}
const { createServer } = require('node:http');
require('node:fs').writeFileSync(process.argv[3] + '.args', process.argv.slice(2).join(' '));
createServer((_, response) => response.end('{"status":"ok"}')).listen(Number(process.argv[5]), '127.0.0.1');
`;
const MODEL = Buffer.from('weights');
const sha256 = (data: Uint8Array) => createHash('sha256').update(data).digest('hex');

let folder: string;
let archive: Buffer;
let server: LoopbackServer;
let llm: LlmManager | undefined;

beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'llm-'));
  const release = join(folder, 'release/build');
  await mkdir(release, { recursive: true });
  await writeFile(join(release, 'llama-server'), SERVER);
  // The script is run directly through its first line, so it needs the executable bit, which tar
  // keeps in the archive.
  await chmod(join(release, 'llama-server'), 0o755);
  await writeFile(join(release, 'libllama.so.1'), 'library');
  await symlink('libllama.so.1', join(release, 'libllama.so'));
  await promisify(execFile)('tar', ['-czf', join(folder, 'archive'), '-C', join(folder, 'release'), 'build']);
  archive = await readFile(join(folder, 'archive'));
  const file = (body: Buffer) => () => ({
    status: 200,
    headers: { 'Content-Length': String(body.length) },
    body,
  });
  server = await startLoopbackServer(0, { '/server': file(archive), '/model': file(MODEL) });
});
afterEach(async () => {
  await llm?.stop();
  await server.close();
  await rm(folder, { recursive: true });
});

/**
 * With `null` both addresses are empty, so there is nothing the manager could download.
 */
async function manager(digests: { server: string; model: string } | null) {
  const publisherUrl = `http://127.0.0.1:${server.port}`;
  const userDataFolder = join(folder, 'data');
  await mkdir(userDataFolder, { recursive: true });
  llm = new LlmManager({
    port: server.port, // in use already, so the model's server has to take another one
    userDataFolder,
    settings: await openSettings(userDataFolder),
    sources: {
      server: { url: digests ? `${publisherUrl}/server` : '', sha256: digests?.server ?? '' },
      model: { url: digests ? `${publisherUrl}/model` : '', sha256: digests?.model ?? '' },
    },
  });
  return llm;
}

test('without files and download addresses the status names both missing files', async () => {
  const model = await manager(null);
  await model.start();
  const { state, message, isMissing } = model.getStatus();
  expect([state, isMissing]).toEqual(['error', true]);
  // Each language's text names both paths; one path is checked in each.
  expect(message[0]).toContain(join(folder, 'data/bin/llama-server'));
  expect(message[1]).toContain(join(folder, 'data/models', getModelConfig().filename));
});

test('the model is offered with its size, downloaded on request, and runs until it is stopped', async () => {
  const model = await manager({ server: sha256(archive), model: sha256(MODEL) });
  await model.start();
  // Both files are missing, so the offer adds up their Content-Length values: the archive's size
  // plus 7 bytes for "weights".
  expect(model.getStatus()).toMatchObject({ state: 'stopped', offeredBytes: archive.length + MODEL.length });
  const states: LlmServerStatus['state'][] = [];
  model.onStatusChange(({ state }) => states.push(state));
  await model.download();
  const { port } = model.getStatus();
  expect(model.getStatus()).toEqual({ state: 'running', message: ['LLM ready', 'Modèle prêt'], port });
  // Progress reports repeat "downloading", so the set keeps each state once, in the order of its
  // first appearance.
  expect([...new Set(states)]).toEqual(['stopped', 'downloading', 'starting', 'running']);
  // The link must stay relative: resolved by the copy, it would point into the extraction folder,
  // which is deleted after the installation.
  expect(await readlink(join(folder, 'data/bin/libllama.so'))).toBe('libllama.so.1');
  const args = join(folder, 'data/models', `${getModelConfig().filename}.args`);
  // No context size is stored yet, so it counts as 0, and the profile's larger size is saved and
  // passed on.
  expect(await readFile(args, 'utf8')).toContain('--ctx-size 16384 --n-gpu-layers -1');
  const health = `http://127.0.0.1:${port}/health`;
  expect(model.getLocalEndpoint()).toBe(`http://127.0.0.1:${port}/v1`);
  expect((await fetch(health)).ok).toBe(true);
  await model.stop();
  await expect(fetch(health)).rejects.toThrow();
});

test('a download with a wrong checksum is never run', async () => {
  const model = await manager({ server: sha256(MODEL), model: sha256(MODEL) }); // the first isn't that of the archive
  await model.download();
  expect(model.getStatus()).toMatchObject({
    state: 'error',
    message: expect.arrayContaining([expect.stringMatching(/^LLM start failed: Checksum mismatch/)]),
  });
  // The digest is compared before the archive is unpacked, so not even the program's folder is
  // created.
  expect(await readdir(join(folder, 'data'))).not.toContain('bin');
});
