import { readText, removeText, savedKeys, writeText } from './smallStore';

const MARKER = 'brivanta-ls-cleanup-v1';
const OBSOLETE = /^brivanta-(obis|fishbase|worms|inat)-/;

/** Species records once had a key each and filled the small store. Removes them, once for each profile. */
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
