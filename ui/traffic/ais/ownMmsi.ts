import { offerUndo } from '../../core/kit/undo';
import { readSetting, writeSetting } from '../../core/settings/settings';
import { loadOfficialLogVessel, OWN_MMSI_KEY } from '../../onboard/ship/vesselInfo';
import { useVhfDsc } from '../../safety/distress/useVhfDsc';
import { collision } from '../texts';

/** MMSIs that the boat's own transponder and server have sent since the program started. */
const heardMmsis = new Set<number>();

export const learnOwnMmsi = (mmsi: number) => heardMmsis.add(mmsi);

/** Cache lifetime of the MMSIs in the settings and the logbook: they are compared with every ship that is received. */
const CACHE_MS = 10_000;
const savedMmsis = { numbers: [] as number[], readAt: Number.NEGATIVE_INFINITY };

function readSavedMmsis(): readonly number[] {
  const now = performance.now();
  if (now - savedMmsis.readAt > CACHE_MS) {
    // Some sailors enter the MMSI as the boat's registration.
    const texts = [...readSetting(OWN_MMSI_KEY, '').split(/\D+/), loadOfficialLogVessel().registration];
    const mmsis = texts.map((text) => text.replace(/\s/g, '')).filter((text) => /^\d{9}$/.test(text));
    savedMmsis.numbers = mmsis.map(Number);
    savedMmsis.readAt = now;
  }
  return savedMmsis.numbers;
}

function writeOwnMmsis(text: string) {
  writeSetting(OWN_MMSI_KEY, text);
  savedMmsis.readAt = Number.NEGATIVE_INFINITY;
}

/** Adds a ship to the boat's own MMSIs, after the sailor has identified it as this boat. Can be undone. */
export function adoptOwnMmsi(mmsi: number) {
  const setting = () => readSetting(OWN_MMSI_KEY, '');
  writeOwnMmsis(`${setting()} ${mmsi}`.trim());
  offerUndo({ text: collision.adopted, values: { mmsi: String(mmsi) } }, () =>
    writeOwnMmsis(setting().replace(String(mmsi), '').trim()),
  );
}

/**
 * Whether an MMSI is the boat's own. Its transponder is received like any other ship's, always at the boat's position. Taken
 * for another ship, it would sound the collision alarm without end.
 */
export const isOwnMmsi = (mmsi: number): boolean =>
  heardMmsis.has(mmsi) ||
  Number(useVhfDsc.getState().config.mmsi) === mmsi ||
  readSavedMmsis().includes(mmsi);
