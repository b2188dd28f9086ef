import * as v from 'valibot';
import { normalizeAngle360, radToDeg } from '../../../common/angles';
import { type Figure, possible } from '../../../common/possible';
import type { LatLng } from '../../../common/sphere';
import {
  isSignalKPosition,
  type MeasuredAt,
  type SignalKUpdate,
} from '../../onboard/signalk/applySignalKDelta';
import { msToKnots } from '../../onboard/signalk/units';
import type { VesselNews } from '../../onboard/signalk/vesselNews';
import { isOwnMmsi, learnOwnMmsi } from './ownMmsi';
import { hearAis, hearAisIdentity, hearAisMovement } from './useAisVessels';

/** What a ship tells at one moment. The server sends it together, or value by value where it repeats what it remembers. */
interface Report {
  /** As the server wrote it. */
  time: string | undefined;
  position: (LatLng & { at: number }) | null;
  sog: number | null;
  cog: number | null;
  heading: number | null;
}

const POSITION = 'navigation.position';
interface Movement {
  field: 'sog' | 'cog' | 'heading';
  figure: Figure;
  convert(value: number): number;
}
const toDegrees = (radians: number) =>
  radians < 0 ? normalizeAngle360(radToDeg(radians)) : radToDeg(radians);
const MOVEMENT: Readonly<Record<string, Movement>> = {
  'navigation.speedOverGround': { field: 'sog', figure: 'shipKn', convert: msToKnots },
  'navigation.courseOverGroundTrue': { field: 'cog', figure: 'shipCourseDeg', convert: toDegrees },
  'navigation.headingTrue': { field: 'heading', figure: 'shipCourseDeg', convert: toDegrees },
};

const Named = v.object({ name: v.string() });
const WithMmsi = v.object({ mmsi: v.string() });
const ShipType = v.object({ id: v.number() });

/** The newest report of each ship. */
const reports = new Map<number, Report>();

const mmsiIn = (text: string) => Number(/(?:^|:)(\d{9})$/.exec(text)?.[1] ?? 0);

/** Takes the ships out of all that the boat's server tells. */
export function hearSignalKShip({ context, isOwn, updates, measuredAt }: VesselNews): void {
  for (const update of updates) {
    const isOwnTransponder = update.source?.sentence === 'VDO';
    if (isOwn || isOwnTransponder) learnOwn(context, update);
    const mmsi = mmsiIn(context);
    const place = update.values?.find(({ path }) => path === POSITION)?.value;
    // A buoy or a station ashore is no ship, but shows that the receiver works.
    if (isSignalKPosition(place) && (!isOwn || isOwnTransponder)) {
      const at = { lat: place.latitude, lng: place.longitude };
      hearAis(measuredAt(POSITION, update, place), at, isOwnTransponder || isOwnMmsi(mmsi));
    }
    if (mmsi && !isOwn && !isOwnTransponder && context.startsWith('vessels.'))
      hearShip(mmsi, update, measuredAt);
  }
}

function learnOwn(context: string, { values = [] }: SignalKUpdate) {
  const told = values.find(({ path, value }) => path === '' && v.is(WithMmsi, value))?.value;
  const mmsi = mmsiIn(context) || mmsiIn((told as { mmsi: string } | undefined)?.mmsi ?? '');
  if (mmsi) learnOwnMmsi(mmsi);
}

function hearShip(mmsi: number, update: SignalKUpdate, measuredAt: MeasuredAt) {
  const before = reports.get(mmsi);
  let report = before;
  for (const { path, value } of update.values ?? []) {
    const movement = Object.hasOwn(MOVEMENT, path) ? MOVEMENT[path] : undefined;
    if (path === POSITION || movement) {
      // A course from before the last position isn't the present one: the ship no longer tells it.
      if (report?.time !== update.timestamp || !report)
        report = { time: update.timestamp, position: null, sog: null, cog: null, heading: null };
      if (movement && typeof value === 'number') {
        const { field, figure, convert } = movement;
        report = { ...report, [field]: possible(figure, convert(value)) };
      }
      if (path === POSITION && isSignalKPosition(value)) {
        const at = measuredAt(path, update, value);
        report = { ...report, position: { lat: value.latitude, lng: value.longitude, at } };
      }
    } else if (path === '' && v.is(Named, value)) hearAisIdentity(mmsi, { name: value.name.trim() });
    else if (path === 'navigation.state' && typeof value === 'string')
      hearAisIdentity(mmsi, { state: value });
    else if (path === 'design.aisShipType' && v.is(ShipType, value))
      hearAisIdentity(mmsi, { vesselType: value.id });
  }
  if (!report || report === before) return;
  reports.set(mmsi, report);
  const { position, sog, cog, heading } = report;
  if (position)
    hearAisMovement(mmsi, {
      lat: position.lat,
      lng: position.lng,
      timestamp: position.at,
      sog,
      cog,
      heading,
    });
}
