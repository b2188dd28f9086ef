import * as v from 'valibot';
import { CAMERA_FAULTS, type CameraConfig, DetectionHealth } from '../../../common/shipDetection';
import type { Attitude } from '../../onboard/ship/attitudeNow';
import { useDetectionProgram } from './detectionProgram';

// Requests to the detection program. Its endpoints may also be served by another program, which sends fewer fields.

const TIMEOUT_MS = 10_000;
const HEALTH_TIMEOUT_MS = 2000;

const Detection = v.object({
  id: v.pipe(v.union([v.string(), v.number()]), v.transform(String)),
  /** From 0 to 1. */
  confidence: v.optional(v.number(), 0),
  /** Number of images in which the ship was found. */
  framesSeen: v.optional(v.number(), 1),
  /** Degrees from the bow, negative to port. */
  relativeBearing: v.optional(v.nullable(v.number()), null),
  /** Degrees true. */
  bearing: v.optional(v.nullable(v.number()), null),
  /** Maximum distance, by the ship's size in the image: farther off it would look smaller. */
  farthestNm: v.optional(v.nullable(v.number()), null),
});
/** A ship in the image. Its kind, distance and course aren't known. */
export type Detection = v.InferOutput<typeof Detection>;

const Detections = v.pipe(
  v.array(v.object({ detection: Detection })),
  v.transform((list) => list.map(({ detection }) => detection)),
);

/** Sends a request, as a POST when there is a body. Returns null when the program doesn't respond. */
async function request(path: string, body?: object, timeoutMs = TIMEOUT_MS): Promise<Response | null> {
  const { endpoint } = useDetectionProgram.getState();
  if (new URL(endpoint).port === '0') return null; // the program hasn't started yet
  const post = body && {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify(body),
  };
  try {
    const signal = AbortSignal.timeout(timeoutMs);
    return await fetch(endpoint + path, { ...post, signal, cache: 'no-store' });
  } catch {
    return null;
  }
}

/** The body of a response; null when there is none, or it doesn't match the schema. */
async function read<T>(schema: v.GenericSchema<unknown, T>, response: Response | null): Promise<T | null> {
  const result = v.safeParse(schema, await response?.json().catch(() => null));
  return result.success ? result.output : null;
}

/** Like `read`, but also null for an error status. */
const readIfOk = async <T>(schema: v.GenericSchema<unknown, T>, response: Response | null) =>
  response?.ok ? read(schema, response) : null;

export const shipDetectionHealth = async (): Promise<DetectionHealth | null> =>
  readIfOk(DetectionHealth, await request('/health', undefined, HEALTH_TIMEOUT_MS));

/**
 * Returns the detected ships; null while detection is off or can't work, for example in the dark. The program needs the heading
 * for true bearings and the heel to level the image. It also needs to know whether the sun is up, because the image of a night
 * camera can be as bright as by day.
 */
export async function fetchShipDetections(
  { heading, heel }: Attitude,
  hasSun: boolean | null,
): Promise<Detection[] | null> {
  const query = new URLSearchParams({ ais_json: '[]' }); // no AIS ships: the page itself matches them with the detected ones
  if (heading !== null) query.set('heading', heading.toFixed(1));
  if (heel !== null) query.set('heel', heel.toFixed(1));
  if (hasSun !== null) query.set('sun', hasSun ? 'up' : 'down');
  return readIfOk(Detections, await request(`/detections?${query}`));
}

export const setShipDetectionEnabled = async (enabled: boolean): Promise<boolean> =>
  (await request('/detection/toggle', { enabled }))?.ok === true;

/** Points the camera's movable lens (PTZ) at a bearing. */
interface PtzCommand {
  action: 'goto';
  bearing: number;
  zoom: number;
  /** The ship to follow; null lets the program choose one. */
  ship: string | null;
}

export const sendPtzCommand = async (command: PtzCommand) => (await request('/ptz', command))?.ok === true;

const Accepted = v.object({ isPasswordKept: v.optional(v.nullable(v.boolean()), null) });
const Refused = v.object({
  error: v.optional(v.string(), ''),
  fault: v.optional(v.nullable(v.picklist(CAMERA_FAULTS)), null),
});

export type CameraResult =
  | ({ isAccepted: true } & v.InferOutput<typeof Accepted>)
  | ({ isAccepted: false } & v.InferOutput<typeof Refused>);

/** Connects a camera. Resolves after its first image, or with the reason why there is none. */
export async function sendCameraConfig(config: v.InferInput<typeof CameraConfig>): Promise<CameraResult> {
  const response = await request('/config', config);
  if (response?.ok)
    return { isAccepted: true, ...((await read(Accepted, response)) ?? { isPasswordKept: null }) };
  return { isAccepted: false, ...((await read(Refused, response)) ?? { error: '', fault: null }) };
}

const Capture = v.object({ filename: v.string(), folder: v.string() });
/** Saves the current image as a file. Returns its name and folder. */
export const captureShipDetectionFrame = async () => readIfOk(Capture, await request('/capture'));

const Stats = v.object({ totalDetections: v.number(), avgDetectionsPerMinute: v.number() });
export type Stats = v.InferOutput<typeof Stats>;
export const fetchShipDetectionStats = async () => readIfOk(Stats, await request('/stats'));
