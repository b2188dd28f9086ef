import * as v from 'valibot';
import { CAMERA_FAULTS, type CameraConfig, DetectionHealth } from '../../../common/shipDetection';
import type { Attitude } from '../../onboard/ship/attitudeNow';
import { useDetectionProgram } from './detectionProgram';

const PATIENCE_MS = 10_000;
const HEALTH_PATIENCE_MS = 2000;

/** Another program than ours may leave out the most of it. */
const Detection = v.object({
  id: v.pipe(v.union([v.string(), v.number()]), v.transform(String)),
  confidence: v.optional(v.number(), 0),
  framesSeen: v.optional(v.number(), 1),
  relativeBearing: v.optional(v.nullable(v.number()), null),
  bearing: v.optional(v.nullable(v.number()), null),
  farthestNm: v.optional(v.nullable(v.number()), null),
});
/** A ship in the picture. Its kind, distance and course aren't known. */
export type Detection = v.InferOutput<typeof Detection>;

const Detections = v.pipe(
  v.array(v.object({ detection: Detection })),
  v.transform((list) => list.map(({ detection }) => detection)),
);

/** Null when nothing answers. */
async function ask(path: string, body?: object, patienceMs = PATIENCE_MS): Promise<Response | null> {
  const { endpoint } = useDetectionProgram.getState();
  if (new URL(endpoint).port === '0') return null; // it hasn't begun yet
  const how = body && {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify(body),
  };
  try {
    const signal = AbortSignal.timeout(patienceMs);
    return await fetch(endpoint + path, { ...how, signal, cache: 'no-store' });
  } catch {
    return null;
  }
}

async function read<T>(schema: v.GenericSchema<unknown, T>, answer: Response | null): Promise<T | null> {
  const result = v.safeParse(schema, await answer?.json().catch(() => null));
  return result.success ? result.output : null;
}

const readGood = async <T>(schema: v.GenericSchema<unknown, T>, answer: Response | null) =>
  answer?.ok ? read(schema, answer) : null;

export const shipDetectionHealth = async (): Promise<DetectionHealth | null> =>
  readGood(DetectionHealth, await ask('/health', undefined, HEALTH_PATIENCE_MS));

/**
 * The ships in sight; null while nobody looks. The boat's attitude levels the picture, and turns it to the north. Without
 * sun the camera is blind, however bright it makes its pictures.
 */
export async function fetchShipDetections(
  { heading, heel }: Attitude,
  hasSun: boolean | null,
): Promise<Detection[] | null> {
  const query = new URLSearchParams({ ais_json: '[]' });
  if (heading !== null) query.set('heading', heading.toFixed(1));
  if (heel !== null) query.set('heel', heel.toFixed(1));
  if (hasSun !== null) query.set('sun', hasSun ? 'up' : 'down');
  return readGood(Detections, await ask(`/detections?${query}`));
}

export const setShipDetectionEnabled = async (enabled: boolean): Promise<boolean> =>
  (await ask('/detection/toggle', { enabled }))?.ok === true;

interface PtzCommand {
  action: 'goto';
  bearing: number;
  zoom: number;
  /** The ship that the eye is to follow; null lets it choose. */
  ship: string | null;
}

export const sendPtzCommand = async (command: PtzCommand) => (await ask('/ptz', command))?.ok === true;

const Accepted = v.object({ isPasswordKept: v.optional(v.nullable(v.boolean()), null) });
const Refused = v.object({
  error: v.optional(v.string(), ''),
  fault: v.optional(v.nullable(v.picklist(CAMERA_FAULTS)), null),
});

export type CameraAnswer =
  | ({ isAccepted: true } & v.InferOutput<typeof Accepted>)
  | ({ isAccepted: false } & v.InferOutput<typeof Refused>);

/** Comes back when the camera's first picture has come, or with the reason why none does. */
export async function sendCameraConfig(config: v.InferInput<typeof CameraConfig>): Promise<CameraAnswer> {
  const answer = await ask('/config', config);
  if (answer?.ok)
    return { isAccepted: true, ...((await read(Accepted, answer)) ?? { isPasswordKept: null }) };
  return { isAccepted: false, ...((await read(Refused, answer)) ?? { error: '', fault: null }) };
}

const Capture = v.object({ filename: v.string(), folder: v.string() });
export const captureShipDetectionFrame = async () => readGood(Capture, await ask('/capture'));

const Stats = v.object({ totalDetections: v.number(), avgDetectionsPerMinute: v.number() });
export type Stats = v.InferOutput<typeof Stats>;
export const fetchShipDetectionStats = async () => readGood(Stats, await ask('/stats'));
