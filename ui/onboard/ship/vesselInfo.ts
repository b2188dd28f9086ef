import * as v from 'valibot';
import { storedValue } from '../../core/store/storedValue';

const text = (fallback = '') => v.fallback(v.string(), fallback);

/** A vessel as an authority identifies it. */
export const VesselInfo = v.object({
  name: text(),
  registration: text(),
  /** As typed: "FR". */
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

const stored = storedValue('brivanta-official-log-vessel', VesselInfo, DEFAULT_VESSEL_INFO);

/** The boat as the official logbook knows it. */
export const loadOfficialLogVessel = () => stored.read();
export const saveOfficialLogVessel = (vessel: VesselInfo) => stored.write(vessel);

/** As it was when a davivu began, which may have been before the sailor told the boat's name. */
export const vesselOf = ({ vesselInfo }: { vesselInfo: VesselInfo }) =>
  vesselInfo.name ? vesselInfo : loadOfficialLogVessel();
