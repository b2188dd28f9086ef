import { readText, removeText, savedKeys, writeText } from './smallStore';

const MARKER = 'brivanta-ls-cleanup-v1';
const OBSOLETE = /^brivanta-(obis|fishbase|worms|inat)-/;

/**
 * Removes the species records of earlier versions, which had a key each and filled localStorage. Runs once per browser profile.
 */
export function purgeLegacySpeciesKeys() {
  try {
    if (readText(MARKER) !== null) return;
    const obsolete = savedKeys().filter((key) => OBSOLETE.test(key));
    for (const key of obsolete) removeText(key);
    writeText(MARKER, `${Date.now()}:purged=${obsolete.length}`);
  } catch {
    // Storage that can't be read holds nothing to purge.
  }
}
