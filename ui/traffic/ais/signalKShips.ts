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
import type { VesselMessage } from '../../onboard/signalk/vesselMessages';
import { isOwnMmsi, learnOwnMmsi } from './ownMmsi';
import { recordAisReception, updateAisIdentity, updateAisMovement } from './useAisVessels';

/**
 * A ship's position and movement at one moment. The server forwards a new report as a whole, but sends a stored one value by
 * value, with equal time stamps.
 */
interface Report {
  /** The time stamp, as the server wrote it. */
  time: string | undefined;
  position: (LatLng & { timestamp: number }) | null;
  sog: number | null;
  cog: number | null;
  heading: number | null;
}

const POSITION = 'navigation.position';
interface MovementField {
  field: 'sog' | 'cog' | 'heading';
  figure: Figure;
  convert(value: number): number;
}
const toDegrees = (radians: number) =>
  radians < 0 ? normalizeAngle360(radToDeg(radians)) : radToDeg(radians);
const MOVEMENT_FIELDS: Readonly<Record<string, MovementField>> = {
  'navigation.speedOverGround': { field: 'sog', figure: 'shipKn', convert: msToKnots },
  'navigation.courseOverGroundTrue': { field: 'cog', figure: 'shipCourseDeg', convert: toDegrees },
  'navigation.headingTrue': { field: 'heading', figure: 'shipCourseDeg', convert: toDegrees },
};

const WithName = v.object({ name: v.string() });
const WithMmsi = v.object({ mmsi: v.string() });
const ShipType = v.object({ id: v.number() });

/** The newest report of each ship, to which later values are added. */
const reports = new Map<number, Report>();

/** The MMSI in a Signal K context or field; 0 when there is none. */
const mmsiIn = (text: string) => Number(/(?:^|:)(\d{9})$/.exec(text)?.[1] ?? 0);

/** Updates the ships from a message of the boat's Signal K server. */
export function updateShipsFromSignalK({ context, isOwn, updates, measuredAt }: VesselMessage): void {
  for (const update of updates) {
    const isOwnTransponder = update.source?.sentence === 'VDO'; // VDO is the AIS sentence about the own ship
    if (isOwn || isOwnTransponder) learnOwnMmsiFrom(context, update);
    const mmsi = mmsiIn(context);
    const reported = update.values?.find(({ path }) => path === POSITION)?.value;
    // Buoys and shore stations count as well: they, too, show that the receiver works.
    if (isSignalKPosition(reported) && (!isOwn || isOwnTransponder)) {
      const position = { lat: reported.latitude, lng: reported.longitude };
      recordAisReception(
        measuredAt(POSITION, update, reported),
        position,
        isOwnTransponder || isOwnMmsi(mmsi),
      );
    }
    if (mmsi && !isOwn && !isOwnTransponder && context.startsWith('vessels.'))
      updateShip(mmsi, update, measuredAt);
  }
}

function learnOwnMmsiFrom(context: string, { values = [] }: SignalKUpdate) {
  const vessel = values.find(({ path, value }) => path === '' && v.is(WithMmsi, value))?.value;
  const mmsi = mmsiIn(context) || mmsiIn((vessel as { mmsi: string } | undefined)?.mmsi ?? '');
  if (mmsi) learnOwnMmsi(mmsi);
}

function updateShip(mmsi: number, update: SignalKUpdate, measuredAt: MeasuredAt) {
  const before = reports.get(mmsi);
  let report = before;
  for (const { path, value } of update.values ?? []) {
    const movementField = Object.hasOwn(MOVEMENT_FIELDS, path) ? MOVEMENT_FIELDS[path] : undefined;
    if (path === POSITION || movementField) {
      // A new time stamp begins a new report, because the course of an earlier one may be outdated.
      if (!report || report.time !== update.timestamp)
        report = { time: update.timestamp, position: null, sog: null, cog: null, heading: null };
      if (movementField && typeof value === 'number') {
        const { field, figure, convert } = movementField;
        report = { ...report, [field]: possible(figure, convert(value)) };
      }
      if (path === POSITION && isSignalKPosition(value)) {
        const timestamp = measuredAt(path, update, value);
        report = { ...report, position: { lat: value.latitude, lng: value.longitude, timestamp } };
      }
    } else if (path === '' && v.is(WithName, value)) updateAisIdentity(mmsi, { name: value.name.trim() });
    else if (path === 'navigation.state' && typeof value === 'string')
      updateAisIdentity(mmsi, { state: value });
    else if (path === 'design.aisShipType' && v.is(ShipType, value))
      updateAisIdentity(mmsi, { vesselType: value.id });
  }
  if (!report || report === before) return;
  reports.set(mmsi, report);
  const { position, sog, cog, heading } = report;
  if (position) updateAisMovement(mmsi, { ...position, sog, cog, heading });
}
