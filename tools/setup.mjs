// Installs what Brivanta and its tests need, or says what is missing. Prints nothing when all is there.
// Uses only Node's own modules, since it runs before the packages are installed.
import { spawn, spawnSync } from 'node:child_process';
import { once } from 'node:events';
import { existsSync, readFileSync, rmSync, statfsSync, writeFileSync } from 'node:fs';
import { homedir } from 'node:os';
import { join } from 'node:path';
import { inSystemLanguage } from '../host/inSystemLanguage.mjs';
import { findBrowser, flatpakBrowser } from '../host/platform/findBrowser.mjs';

export const root = join(import.meta.dirname, '..');

/** Package managers with their commands to install a browser. */
const BROWSER_INSTALLERS = [
  ...(isUbuntu()
    ? [['snap', 'snap install chromium']]
    : [['apt-get', 'apt-get update && apt-get install -y chromium']]),
  ['dnf', 'dnf install -y chromium'],
  ['pacman', 'pacman -S --noconfirm chromium'],
  ['zypper', 'zypper --non-interactive install chromium'],
  ['apk', 'apk add chromium'],
  ['brew', 'brew install --cask google-chrome'], // not Chromium, which macOS refuses to open as "damaged"
  ['winget', 'winget install Google.Chrome'],
];

/** Ubuntu has Chromium only as a snap. */
function isUbuntu() {
  try {
    return /^ID="?ubuntu"?$/m.test(readFileSync('/etc/os-release', 'utf8'));
  } catch {
    return false;
  }
}

/** Makes sure that Brivanta can be built and started. Exits with a message when it can't. */
export async function setUp({ forDevelopers = false } = {}) {
  if (!packagesAreInstalled(forDevelopers)) await installPackages(forDevelopers);
  if (!findBrowser()) installBrowser();
}

/** Installs the real Signal K server for the end-to-end tests. It is large, so it isn't a dependency of the program. */
export function setUpTestBoat() {
  const folder = join(root, 'test/signalk');
  const read = (file) => JSON.parse(readFileSync(join(folder, file), 'utf8'));
  try {
    const isInstalled = ([name, version]) => read(`node_modules/${name}/package.json`).version === version;
    if (Object.entries(read('package.json').dependencies).every(isInstalled)) return;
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
function packagesAreInstalled(forDevelopers) {
  const read = (file) => JSON.parse(readFileSync(join(root, file), 'utf8'));
  try {
    const installed = read('node_modules/.package-lock.json').packages;
    const { dependencies, devDependencies } = read('package.json');
    const direct = Object.keys({ ...dependencies, ...(forDevelopers && devDependencies) });
    const locked = Object.entries(read('package-lock.json').packages).filter(([path]) => path !== '');
    return (
      direct.every((name) => installed[`node_modules/${name}`]) &&
      locked.every(
        ([path, { optional, dev, devOptional, version }]) =>
          optional || (!forDevelopers && (dev || devOptional)) || installed[path]?.version === version,
      )
    );
  } catch {
    return false;
  }
}

async function installPackages(forDevelopers) {
  needsWritableFolder();
  if (!isOnline())
    stop(
      inSystemLanguage(
        'Brivanta has to download about 160 MB before its first start, and this computer is not online. Connect it to a good network ashore, and start Brivanta again.',
        'Avant son premier démarrage, Brivanta doit télécharger environ 160 Mo, et cet ordinateur n’est pas connecté. Connectez-le à un bon réseau à terre, puis relancez Brivanta.',
      ),
    );
  console.log(
    inSystemLanguage(
      'Brivanta downloads about 160 MB, only this once. It takes some minutes, and wants a good network ashore.',
      'Brivanta télécharge environ 160 Mo, cette fois seulement. Cela prend quelques minutes et demande un bon réseau à terre.',
    ),
  );
  const options = `--no-progress --loglevel=error${forDevelopers ? '' : ' --omit=dev'}`;
  // `npm ci` fails if the registry lacks an optional package for another operating system; `npm install` skips it.
  if (
    (await runWithProgress(`npm ci ${options}`)) ||
    (await runWithProgress(`npm install --no-save ${options}`))
  )
    return;
  stop(
    inSystemLanguage(
      'The download has failed. Check the network and the room on the disk, and start Brivanta again.',
      'Le téléchargement a échoué. Vérifiez le réseau et la place sur le disque, puis relancez Brivanta.',
    ),
  );
}

/** Asks the package registry once, because `npm ci` would retry for minutes. Any answer will do, also a refusal. */
function isOnline() {
  const ping = 'npm ping --fetch-retries=0 --fetch-timeout=15000';
  const { status, stderr } = spawnSync(ping, { cwd: root, shell: true, encoding: 'utf8' });
  return status === 0 || /code E\d{3}\b/.test(stderr);
}

const PROGRESS_MS = 10_000;
const UNPACKED_MB = 520;

/** Runs a command that fills the disk, and shows how far it has come. Resolves with whether it succeeded. */
async function runWithProgress(command) {
  const freeMb = () => {
    const { bavail, bsize } = statfsSync(root);
    return (bavail * bsize) / 1e6;
  };
  const freeAtStart = freeMb();
  const timer = setInterval(() => {
    // Other programs write to the disk too.
    const writtenMb = Math.min(UNPACKED_MB, Math.max(0, Math.round(freeAtStart - freeMb())));
    console.log(
      inSystemLanguage(
        `  ${writtenMb} of about ${UNPACKED_MB} MB unpacked`,
        `  ${writtenMb} Mo sur environ ${UNPACKED_MB} installés`,
      ),
    );
  }, PROGRESS_MS);
  const [code] = await once(
    spawn(command, { cwd: root, shell: true, stdio: ['ignore', 'ignore', 'inherit'] }),
    'exit',
  );
  clearInterval(timer);
  return code === 0;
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
        ? inSystemLanguage('There is no room left on the disk.', 'Le disque est plein.')
        : inSystemLanguage(
            `Nothing can be written into ${root} (${code}).\nMove Brivanta to a folder of your own, and start it again.`,
            `Impossible d’écrire dans ${root} (${code}).\nDéplacez Brivanta dans un dossier à vous, puis relancez-le.`,
          ),
    );
  }
}

function installBrowser() {
  const isThere = (program) =>
    spawnSync(`${program} --version`, { shell: true, stdio: 'ignore' }).status === 0;
  const command = BROWSER_INSTALLERS.find(([program]) => isThere(program))?.[1];
  if (process.env.BRIVANTA_BROWSER)
    stop(
      inSystemLanguage(
        `BRIVANTA_BROWSER names no program: ${process.env.BRIVANTA_BROWSER}`,
        `BRIVANTA_BROWSER ne désigne aucun programme : ${process.env.BRIVANTA_BROWSER}`,
      ),
    );
  if (command && process.getuid?.() === 0) {
    console.log(
      inSystemLanguage(
        'Installing Chromium, which draws the window (once)...',
        'Installation de Chromium, qui dessine la fenêtre (une seule fois)...',
      ),
    );
    if (run(command, { DEBIAN_FRONTEND: 'noninteractive' }) && findBrowser()) return;
  }
  const names = process.platform === 'darwin' ? ['Chrome', 'Edge'] : ['Chromium', 'Chrome', 'Edge'];
  const list = (or) => names.join(', ').replace(/, (\w+)$/, ` ${or} $1`);
  const unfit = flatpakBrowser();
  const asUser =
    process.getuid && !command?.startsWith('brew') ? command?.replaceAll(/(^|&& )/g, '$1sudo ') : command;
  stop(
    inSystemLanguage(
      `Brivanta draws its window with ${list('or')}.${unfit ? ` The ${unfit} that Flatpak has installed can't do that.` : ''} Please install one of them${asUser ? `, for instance with:\n  ${asUser}` : '.'}`,
      `Brivanta dessine sa fenêtre avec ${list('ou')}.${unfit ? ` Le ${unfit} installé par Flatpak ne le permet pas.` : ''} Installez l’un d’eux${asUser ? `, par exemple avec :\n  ${asUser}` : '.'}`,
    ),
  );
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
