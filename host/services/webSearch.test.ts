/*
 * Tests `SearxngManager` against a script named docker, so that no real container runs. The script
 * and the tests share files in the folder `home`: `commands` logs each call, `pid` holds the
 * process that plays the container, and `fault` holds a text that makes each call containing it
 * fail. A test writes `fault` before it starts the manager, then checks the status and the logged
 * calls.
 */
import { chmod, mkdir, mkdtemp, readFile, rm, stat, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { delimiter, join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { freePort } from '../ports';
import { SearxngManager } from './webSearch';

/**
 * A stand-in for Docker, which runs the search engine SearXNG: logs its arguments, and starts a server on the port from the
 * compose file.
 */
const DOCKER = `#!${process.execPath}
const fs = require('node:fs');
const args = process.argv.slice(2);
const home = __dirname;
fs.appendFileSync(home + '/commands', args.join(' ') + '\\n');
const pid = home + '/pid';
const fault = fs.existsSync(home + '/fault') && fs.readFileSync(home + '/fault', 'utf8');
if (fault && args.join(' ').includes(fault)) { console.error('No such thing'); process.exit(17); }
if (args[0] === 'inspect') console.log(fs.existsSync(pid));
if (args.includes('up')) {
  const { searxng } = JSON.parse(fs.readFileSync(args[2], 'utf8')).services;
  const [address, port] = searxng.ports[0].split(':');
  const serve = "require('http').createServer((q, a) => { a.statusCode = q.url === '/search?q=test&format=json' ? 200 : 403; a.end('{}') }).listen(" + port + ", '" + address + "')";
  const child = require('node:child_process').spawn(process.execPath, ['-e', serve], { detached: true, stdio: 'ignore' });
  fs.writeFileSync(pid, String(child.pid));
  child.unref();
}
if (args.includes('down') && fs.existsSync(pid)) {
  process.kill(Number(fs.readFileSync(pid, 'utf8')));
  fs.rmSync(pid);
}
`;

let home: string;
let port: number;
let searxng: SearxngManager;
/**
 * Each call gives a new manager with the same port, name and folder, so a second one finds the
 * container and the secret of the first, like a restarted host.
 */
const manager = () =>
  new SearxngManager({ port, name: 'searching', pageOrigin: 'http://page.test', folder: join(home, 'data') });
const dockerCommands = async () => (await readFile(join(home, 'commands'), 'utf8')).trim().split('\n');

beforeEach(async () => {
  home = await mkdtemp(join(tmpdir(), 'docker-'));
  port = await freePort();
  // `home` comes first in the PATH, so its script is found before an installed Docker.
  vi.stubEnv('PATH', [home, process.env.PATH].join(delimiter));
  vi.stubEnv('DOCKER_CONFIG', join(home, 'config'));
  vi.spyOn(console, 'error').mockImplementation(() => {});
  vi.spyOn(console, 'log').mockImplementation(() => {});
  await writeFile(join(home, 'docker'), DOCKER);
  await chmod(join(home, 'docker'), 0o755);
  searxng = manager();
});
afterEach(async () => {
  // This comes before the cleanup: the manager finds the script through the changed PATH, and the
  // script needs `pid` to end its detached server.
  await searxng.stop();
  vi.unstubAllEnvs();
  await rm(home, { recursive: true });
});

test('the container is started, reused after the host was killed, and removed at the end', async () => {
  await searxng.start();
  expect(searxng.getStatus()).toEqual({ state: 'running', message: ['SearXNG ready', 'SearXNG prêt'], port });
  const secret = join(home, 'data/secret.env');
  const first = await readFile(secret, 'utf8');
  expect(first).toMatch(/^SEARXNG_SECRET=[0-9a-f]{64}\n$/);
  // Masks the permissions of the group and of others: 0o600 gives 0, while 0o644 would give 0o044.
  expect((await stat(secret)).mode & 0o077).toBe(0);

  // The first manager isn't stopped, so its container still runs and answers. Both starts together
  // must therefore log a single `up`.
  const next = manager();
  await next.start();
  expect(next.getStatus().state).toBe('running');
  expect((await dockerCommands()).filter((line) => line.includes(' up '))).toEqual([
    'compose -f docker-compose.searxng.yml up -d --pull missing',
  ]);
  await next.stop();
  await expect(fetch(next.getEndpoint())).rejects.toThrow();
  expect(next.getStatus()).toEqual({ state: 'stopped', message: ['SearXNG stopped', 'SearXNG arrêté'] });
  await next.start();
  // Stopping removed the container but not the folder, so the new container gets the same secret.
  expect(await readFile(secret, 'utf8')).toBe(first);
  await next.stop();
});

test('the search engine is only downloaded when the sailor starts it', async () => {
  // Only the check for the image fails. The call that inspects the container starts with `inspect
  // --format` and doesn't match.
  await writeFile(join(home, 'fault'), 'image inspect');
  await searxng.start();
  expect(searxng.getStatus()).toMatchObject({
    state: 'stopped',
    message: [expect.stringMatching(/downloads it/), expect.anything()],
  });
  expect((await dockerCommands()).filter((line) => line.includes(' up '))).toEqual([]);
  // The fault is still in place, but a start by hand skips the check for the image.
  await searxng.startByHand();
  expect(searxng.getStatus().state).toBe('running');
});

// The spaces in ' up ' limit the fault to the subcommand. "No such thing" and the code 17 come
// from the script.
test.each([
  {
    fault: 'info',
    state: 'no_docker',
    expectedMessage: "Docker doesn't answer — SearXNG disabled. No such thing",
  },
  { fault: 'compose version', state: 'no_docker', expectedMessage: 'config/cli-plugins' },
  {
    fault: ' up ',
    state: 'error',
    expectedMessage: 'Failed to start SearXNG: docker compose exited with code 17',
  },
])('the status explains that "docker $fault" fails', async ({ fault, state, expectedMessage }) => {
  await writeFile(join(home, 'fault'), fault);
  await searxng.start();
  expect(searxng.getStatus()).toEqual({
    state,
    message: [expect.stringContaining(expectedMessage), expect.any(String)],
  });
});

test('without Docker the status says where to install it', async () => {
  await mkdir(join(home, 'empty'));
  // The PATH now holds only an empty folder, so the program isn't found at all, unlike a Docker
  // that is found but fails.
  vi.stubEnv('PATH', join(home, 'empty'));
  await searxng.start();
  expect(searxng.getStatus()).toEqual({
    state: 'no_docker',
    message: [expect.stringMatching(/^Docker not found — SearXNG disabled\. /), expect.any(String)],
  });
});
