import { offerUndo } from '../../core/kit/undo';
import { readSetting, writeSetting } from '../../core/settings/settings';
import { loadOfficialLogVessel } from '../../onboard/ship/vesselInfo';
import { useVhfDsc } from '../../safety/distress/useVhfDsc';
import { collision } from '../texts';

export const OWN_MMSI_KEY = 'brivanta-own-mmsi';

/** Learned from the boat's own transponder and server. */
const learned = new Set<number>();

export const learnOwnMmsi = (mmsi: number) => learned.add(mmsi);

/** The settings and the logbook's vessel are read from the store, so not for every ship. */
const READ_AGAIN_MS = 10_000;
let told = { numbers: [] as number[], readAt: Number.NEGATIVE_INFINITY };

function toldMmsis(): readonly number[] {
  const now = performance.now();
  if (now - told.readAt > READ_AGAIN_MS) {
    const texts = [...readSetting(OWN_MMSI_KEY, '').split(/\D+/), loadOfficialLogVessel().registration];
    const numbers = texts.map((text) => text.replace(/\s/g, '')).filter((text) => /^\d{9}$/.test(text));
    told = { numbers: numbers.map(Number), readAt: now };
  }
  return told.numbers;
}

function keep(text: string) {
  writeSetting(OWN_MMSI_KEY, text);
  told.readAt = Number.NEGATIVE_INFINITY;
}

/** The sailor says that a ship that is heard is the boat itself. */
export function adoptOwnMmsi(mmsi: number) {
  const kept = () => readSetting(OWN_MMSI_KEY, '');
  keep(`${kept()} ${mmsi}`.trim());
  offerUndo({ text: collision.adopted, values: { mmsi: String(mmsi) } }, () =>
    keep(kept().replace(String(mmsi), '').trim()),
  );
}

/**
 * Whether a ship that is heard is the boat itself. Its own transponder comes back as one more ship, at no distance: an
 * alarm for ever.
 */
export const isOwnMmsi = (mmsi: number): boolean =>
  learned.has(mmsi) || Number(useVhfDsc.getState().config.mmsi) === mmsi || toldMmsis().includes(mmsi);
