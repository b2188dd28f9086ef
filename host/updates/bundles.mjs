// The files and signatures of updates, shared by the host and the launcher. Plain JavaScript, because the launcher needs it too.
import { createPublicKey, verify } from 'node:crypto';
import { join } from 'node:path';

/**
 * The version, digest and signature of an update. They are stored in a note beside it.
 * @typedef {{ version: string, sha256: string, signature: string }} SignedBundle
 */

/** @param {string} userDataFolder */
export const updateFiles = (userDataFolder) => ({
  /** The installed update, and a note with its version, digest and signature. */
  bundle: join(userDataFolder, 'app.bundle'),
  applied: join(userDataFolder, 'bundle-applied.json'),
  /** The same two files of the update before, for a rollback. */
  former: join(userDataFolder, 'updates/app.previous.bundle'),
  formerApplied: join(userDataFolder, 'updates/previous-applied.json'),
  /** Exists until the installed update has proved to work. Contains the process id of the launcher that is trying it. */
  trial: join(userDataFolder, 'bundle-trial'),
  /** The notes of updates that were rolled back. */
  failed: join(userDataFolder, 'bundle-failed.json'),
  /** Download folder. */
  staging: join(userDataFolder, 'updates'),
  /** Unpacked updates, each in a folder named by its digest. */
  unpacked: join(userDataFolder, 'programs'),
});

/**
 * The text that the publisher signs. It includes the version, so that an old bundle can't be passed off as a new one.
 * @param {Pick<SignedBundle, 'version' | 'sha256'>} bundle
 */
export const signedText = ({ version, sha256 }) => Buffer.from(`${version}\n${sha256.toLowerCase()}`);

/**
 * Whether the publisher has signed the bundle.
 * @param {SignedBundle} bundle
 * @param {string} publicKey Ed25519, as the Base64 text of its PEM file
 */
export function isSigned(bundle, publicKey) {
  try {
    const key = createPublicKey({ key: Buffer.from(publicKey, 'base64'), format: 'der', type: 'spki' });
    return verify(null, signedText(bundle), key, Buffer.from(bundle.signature, 'base64'));
  } catch {
    return false; // no key, or no signature at all
  }
}

/**
 * Whether `version` is higher than `other`. Only the first three numbers count.
 * @param {string} version
 * @param {string} other
 */
export function isNewer(version, other) {
  const numbersOf = (/** @type {string} */ text) =>
    [0, 1, 2].map((i) => Number.parseInt(text.split('.')[i] ?? '', 10) || 0);
  const numbers = numbersOf(version);
  const otherNumbers = numbersOf(other);
  const difference = numbers.findIndex((number, i) => number !== otherNumbers[i]);
  return difference >= 0 && numbers[difference] > otherNumbers[difference];
}
