// Installs what Brivanta and its tests need, or says what is missing. Prints nothing when all is there.
// Uses only Node's own modules, since it runs before the packages are installed.
import { spawnSync } from 'node:child_process';
import { existsSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { homedir } from 'node:os';
import { join } from 'node:path';
import { findBrowser } from '../host/platform/findBrowser.mjs';

export const root = join(import.meta.dirname, '..');

/** Package managers with their commands to install a browser. */
const BROWSER_INSTALLERS = [
  ['apt-get', 'apt-get update && apt-get install -y chromium'],
  ['dnf', 'dnf install -y chromium'],
  ['pacman', 'pacman -S --noconfirm chromium'],
  ['zypper', 'zypper --non-interactive install chromium'],
  ['apk', 'apk add chromium'],
  ['brew', 'brew install --cask google-chrome'], // not Chromium, which macOS refuses to open as "damaged"
  ['winget', 'winget install Google.Chrome'],
];

/** Makes sure that Brivanta can be built and started. Exits with a message when it can't. */
export function setUp() {
  if (!packagesAreInstalled()) installPackages();
  if (!findBrowser()) installBrowser();
}

/** Installs the real Signal K server for the end-to-end tests. It is large, so it isn't a dependency of the program. */
export function setUpTestBoat() {
  const folder = join(root, 'test/signalk');
  const read = (file) => JSON.parse(readFileSync(join(folder, file), 'utf8'));
  try {
    const { version } = read('node_modules/signalk-server/package.json');
    if (version === read('package.json').dependencies['signalk-server']) return;
  } catch {}
  console.log('Installing a Signal K server for the tests (once)...');
  const install = (command) =>
    run(`${command} --omit=optional --ignore-scripts --no-progress --loglevel=error`, {}, folder);
  if (install('npm ci') || install('npm install --no-save')) return;
  stop('It could not be installed. Is this computer online? Then try again.');
}

/** Installs GDAL, ffmpeg and Firefox, if it runs as root and has apt-get. Brivanta runs without them, but its tests need them. */
export function setUpTestPrograms() {
  const has = (program) => spawnSync(program, ['-version'], { stdio: 'ignore' }).error === undefined;
  for (const [program, tool, use] of [
    ['ogr2ogr', 'gdal-bin', 'reads chart cells'],
    ['ffmpeg', 'ffmpeg', 'reads cameras'],
    ['firefox-esr', 'firefox-esr', 'shows the web application'],
  ]) {
    if (has(program)) continue;
    const command = `apt-get update && apt-get install -y --no-install-recommends ${tool}`;
    if (process.getuid?.() === 0 && has('apt-get')) {
      console.log(`Installing ${tool}, which ${use} (once)...`);
      run(command, { DEBIAN_FRONTEND: 'noninteractive' });
    }
    if (!has(program)) console.error(`Some tests need ${tool}, and will fail without it.`);
  }
}

/** Folder of the ship detection for the tests. It is large, so all copies of the repository on this computer share it. */
export const testShipDetection = join(homedir(), '.cache/brivanta-tests/shipDetection');

export function setUpTestShipDetection() {
  if (!existsSync(testShipDetection)) console.log('Installing the ship detection for the tests (once)...');
  if (run(`"${process.execPath}" tools/run.mjs tools/installShipDetection.ts "${testShipDetection}"`)) return;
  stop('The ship detection could not be installed. Is this computer online? Then try again.');
}

/** Whether the installed packages match the lock file. Those for other operating systems are optional in it. */
function packagesAreInstalled() {
  const read = (file) => JSON.parse(readFileSync(join(root, file), 'utf8'));
  try {
    const installed = read('node_modules/.package-lock.json').packages;
    const { dependencies, devDependencies } = read('package.json');
    const direct = Object.keys({ ...dependencies, ...devDependencies });
    const locked = Object.entries(read('package-lock.json').packages).filter(([path]) => path !== '');
    return (
      direct.every((name) => installed[`node_modules/${name}`]) &&
      locked.every(([path, { optional, version }]) => optional || installed[path]?.version === version)
    );
  } catch {
    return false;
  }
}

function installPackages() {
  needsWritableFolder();
  console.log('Installing the packages (once)...');
  // `npm ci` fails if the registry lacks an optional package for another operating system; `npm install` skips it.
  if (run('npm ci --no-progress --loglevel=error') || run('npm install --no-save --no-progress')) return;
  stop('The packages could not be installed. Is this computer online? Then try again.');
}

/**
 * Exits with a message if the program's folder is read-only. Writes a file to find out, because Windows doesn't report a
 * folder's rights.
 */
export function needsWritableFolder() {
  const trial = join(root, '.writable');
  try {
    writeFileSync(trial, '');
    rmSync(trial);
  } catch ({ code }) {
    stop(
      code === 'ENOSPC'
        ? 'There is no room left on the disk.'
        : `Nothing can be written into ${root} (${code}).\nMove Brivanta to a folder of your own, and start it again.`,
    );
  }
}

function installBrowser() {
  const isThere = (program) =>
    spawnSync(`${program} --version`, { shell: true, stdio: 'ignore' }).status === 0;
  const command = BROWSER_INSTALLERS.find(([program]) => isThere(program))?.[1];
  const isRoot = process.getuid?.() === 0;
  if (process.env.BRIVANTA_BROWSER)
    stop(`BRIVANTA_BROWSER names no program: ${process.env.BRIVANTA_BROWSER}`);
  const names = process.platform === 'darwin' ? 'Chrome or Edge' : 'Chromium, Chrome or Edge';
  if (!command) stop(`Brivanta draws its window with ${names}. Please install one of them.`);
  if (isRoot) {
    console.log('Installing Chromium, which draws the window (once)...');
    if (run(command, { DEBIAN_FRONTEND: 'noninteractive' }) && findBrowser()) return;
  }
  const asUser =
    process.getuid && !command.startsWith('brew') ? command.replaceAll(/(^|&& )/g, '$1sudo ') : command;
  stop(`Brivanta draws its window with ${names}. Install one, for instance with:\n  ${asUser}`);
}

function run(command, env = {}, cwd = root) {
  const { status } = spawnSync(command, {
    cwd,
    env: { ...process.env, ...env },
    shell: true,
    stdio: ['ignore', 'ignore', 'inherit'],
  });
  return status === 0;
}

function stop(message) {
  console.error(message);
  process.exit(1);
}
