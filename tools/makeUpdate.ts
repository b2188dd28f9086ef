// Builds a signed update for installed programs:
//   npm run make-update -- <private key> <address> [file with notes] [oldest version] [--mandatory]
// <private key>     PEM file with an Ed25519 key
// <address>         web folder that the two resulting files will be uploaded to
// [oldest version]  oldest installed version that has the npm packages this one needs: an update contains none
// --mandatory       users can't postpone it
import { createPrivateKey, createPublicKey, sign } from 'node:crypto';
import { mkdirSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { sha256Of } from '../host/sha256.mjs';
import { signedText } from '../host/updates/bundles.mjs';
import { zipOf } from '../host/zipOf';
import { version } from '../package.json';
import { build } from './build.mjs';

const FOLDER = '.cache/update';

const isMandatory = process.argv.includes('--mandatory');
const [, , keyFile, address, notesFile, minBinaryVersion] = process.argv.filter(
  (arg) => arg !== '--mandatory',
);
if (!keyFile || !address)
  throw new Error(
    'Usage: npm run make-update -- <private key> <address> [file with notes] [oldest version] [--mandatory]',
  );
const key = createPrivateKey(readFileSync(keyFile));

await build();
const files = readdirSync('dist', { recursive: true, withFileTypes: true })
  .filter((entry) => entry.isFile())
  .map((entry) => join(entry.parentPath, entry.name).replaceAll('\\', '/'))
  .sort();
rmSync(FOLDER, { recursive: true, force: true });
mkdirSync(FOLDER, { recursive: true });
const name = `app-${version}.bundle`;
writeFileSync(join(FOLDER, name), zipOf(Object.fromEntries(files.map((file) => [file, readFileSync(file)]))));

const sha256 = await sha256Of(join(FOLDER, name));
const manifest = {
  version,
  bundleUrl: `${address.replace(/\/$/, '')}/${name}`,
  sha256,
  signature: sign(null, signedText({ version, sha256 }), key).toString('base64'),
  ...(notesFile && { releaseNotes: readFileSync(notesFile, 'utf8').trim() }),
  ...(minBinaryVersion && { minBinaryVersion }),
  ...(isMandatory && { mandatory: true }),
};
writeFileSync(join(FOLDER, 'manifest.json'), `${JSON.stringify(manifest, null, 2)}\n`);
const publicKey = createPublicKey(key).export({ type: 'spki', format: 'der' }).toString('base64');
console.log(
  `${FOLDER} contains version ${version}. Programs accept it if their services have this key: ${publicKey}`,
);
