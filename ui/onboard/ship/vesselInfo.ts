import * as v from 'valibot';
import { storedValue } from '../../core/store/storedValue';

const text = (fallback = '') => v.fallback(v.string(), fallback);

/** Key of the setting with the MMSIs of the boat's own transponders. */
export const OWN_MMSI_KEY = 'brivanta-own-mmsi';

/** The vessel's data in the official logbook. */
export const VesselInfo = v.object({
  name: text(),
  registration: text(),
  /** The flag state, as the sailor typed it: "FR". */
  flag: text('FR'),
  hullType: text(),
  /** Metres. */
  length: v.fallback(v.nullable(v.number()), null),
  skipper: text(),
  /** Names. */
  crew: v.fallback(v.array(v.string()), []),
  homePort: text(),
});
export type VesselInfo = v.InferOutput<typeof VesselInfo>;

export const DEFAULT_VESSEL_INFO: VesselInfo = v.parse(VesselInfo, {});

const storedVessel = storedValue('brivanta-official-log-vessel', VesselInfo, DEFAULT_VESSEL_INFO);

export const loadOfficialLogVessel = () => storedVessel.read();
export const saveOfficialLogVessel = (vessel: VesselInfo) => storedVessel.write(vessel);

/**
 * Returns the vessel's data as they were when a voyage in the official logbook began. Returns the current data if the vessel
 * had no name yet.
 */
export const vesselOf = ({ vesselInfo }: { vesselInfo: VesselInfo }) =>
  vesselInfo.name ? vesselInfo : loadOfficialLogVessel();
