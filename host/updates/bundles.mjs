// What host and launcher agree on about updates. Plain JavaScript, because the launcher runs before anything is built.
import { createPublicKey, verify } from 'node:crypto';
import { join } from 'node:path';

/**
 * A bundle that the publisher vouches for.
 * @typedef {{ version: string, sha256: string, signature: string }} SignedBundle
 */

/** @param {string} userDataFolder */
export const updateFiles = (userDataFolder) => ({
  /** The installed update, and the note that vouches for it. */
  bundle: join(userDataFolder, 'app.bundle'),
  applied: join(userDataFolder, 'bundle-applied.json'),
  /** The same two of the update that ran before it, which comes back when this one doesn't work. */
  former: join(userDataFolder, 'updates/app.previous.bundle'),
  formerApplied: join(userDataFolder, 'updates/previous-applied.json'),
  /** There until the installed update has shown that it works. Names the launcher that is trying it. */
  trial: join(userDataFolder, 'bundle-trial'),
  /** The note of an update that didn't work. */
  failed: join(userDataFolder, 'bundle-failed.json'),
  /** Where updates arrive. */
  staging: join(userDataFolder, 'updates'),
  /** Installed updates, unpacked under their digests. */
  unpacked: join(userDataFolder, 'programs'),
});

/**
 * What the publisher signs: nobody can pass an old bundle off as a new one.
 * @param {Pick<SignedBundle, 'version' | 'sha256'>} bundle
 */
export const signedText = ({ version, sha256 }) => Buffer.from(`${version}\n${sha256.toLowerCase()}`);

/**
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
 * Whether the first version is above the second. Only the first three numbers count.
 * @param {string} version
 * @param {string} other
 */
export function isNewer(version, other) {
  const [ours, theirs] = [version, other].map((text) =>
    [0, 1, 2].map((at) => Number.parseInt(text.split('.')[at] ?? '', 10) || 0),
  );
  const at = ours.findIndex((number, i) => number !== theirs[i]);
  return at >= 0 && ours[at] > theirs[at];
}
