// The first file of `npm start`. Old versions of Node.js must be able to read it, to say that a newer one is needed: so it has no
// static imports, no `await` at its top level and no recent syntax.
const [major, minor] = process.versions.node.split('.').map(Number);

if (major > 20 || (major === 20 && minor >= 19)) import('./main.mjs');
else {
  const { LC_ALL, LC_MESSAGES, LANG } = process.env;
  const isFrench = /^fr/.test(
    LC_ALL || LC_MESSAGES || LANG || Intl.DateTimeFormat().resolvedOptions().locale,
  );
  // What Linux distributions install is often too old. "n" is a small program that installs Node.js from nodejs.org.
  const command = process.platform === 'win32' ? 'winget install OpenJS.NodeJS.LTS' : 'sudo npx --yes n lts';
  console.error(
    isFrench
      ? `Brivanta a besoin de Node.js, version 20.19 au minimum ; cet ordinateur a la ${process.versions.node}. Installez-le depuis https://nodejs.org ou avec cette commande, ouvrez un nouveau terminal, puis relancez Brivanta :\n  ${command}`
      : `Brivanta needs Node.js 20.19 or newer; this computer has ${process.versions.node}. Install it from https://nodejs.org or with this command, open a new terminal, and start Brivanta again:\n  ${command}`,
  );
  process.exitCode = 1;
}
