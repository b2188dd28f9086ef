import * as v from 'valibot';
import type { ServiceMessage } from './servicesRegistry';

/** What the page and the program that looks through the camera say to each other. */
export const DETECTION_SERVER_PORT = 8044;

/** A picture that is older says its age, and a ship that nobody has seen for so long is gone. */
export const FRESH_MS = 5000;

export const DEMONSTRATION = 'debug://';

/** The model is seldom surer, even of a ship in plain sight: a higher threshold would find nothing. */
export const MOST_CONFIDENCE = 0.45;

/**
 * `host` is the camera's address, a whole stream address, or a demonstration. Where a stream address must name the
 * password, {password} stands for it.
 */
export const CameraConfig = v.object({
  host: v.pipe(v.string(), v.trim(), v.nonEmpty()),
  /** Where an ONVIF camera answers. */
  port: v.optional(v.pipe(v.number(), v.integer(), v.minValue(1), v.maxValue(65535)), 80),
  username: v.optional(v.string(), ''),
  /** Empty takes the one that the system keeps for this camera. */
  password: v.optional(v.string(), ''),
  /** How much of the horizon the picture shows, in degrees. Without it ships have no bearing. */
  viewAngleDeg: v.optional(v.nullable(v.pipe(v.number(), v.minValue(5), v.maxValue(170))), null),
  confidenceThreshold: v.optional(
    v.pipe(
      v.number(),
      v.minValue(0.1),
      v.transform((wanted) => Math.min(wanted, MOST_CONFIDENCE)),
    ),
    0.4,
  ),
  /** Turns the camera's second eye, where it has one, to the ship that matters most. */
  autoTrack: v.optional(v.boolean(), true),
  /** The rest between two pictures that are searched, in milliseconds. */
  detectionInterval: v.optional(v.pipe(v.number(), v.minValue(0), v.maxValue(60_000)), 500),
});

/** Why no ship can be seen now. */
export const BLIND = [
  'off',
  'noCamera',
  'connecting',
  'lost',
  /** The sun is down, or the picture is dark. */
  'dark',
  /** Fog, or something on the lens. */
  'noHorizon',
  'starting',
] as const;
/** Why there is no picture. */
export const CAMERA_FAULTS = [
  'ffmpegMissing',
  'passwordNeeded',
  'passwordWrong',
  'unreachable',
  'noStream',
] as const;

/** Asked with GET /health. Another program than ours tells only the first four. */
export const DetectionHealth = v.object({
  modelLoaded: v.boolean(),
  panoConnected: v.boolean(),
  ptzConnected: v.boolean(),
  detectionsCount: v.optional(v.number(), 0),
  /** The search is switched on, whether it can see something or not. */
  enabled: v.optional(v.boolean(), true),
  /** It looks at a drawn sea. */
  isDemonstration: v.optional(v.boolean(), false),
  blind: v.optional(v.nullable(v.picklist(BLIND)), null),
  fault: v.optional(v.nullable(v.picklist(CAMERA_FAULTS)), null),
  pictureAgeMs: v.optional(v.nullable(v.number()), null),
  searchedAgeMs: v.optional(v.nullable(v.number()), null),
});

/** A ship in the picture. Its kind, distance and course aren't known. */
export interface SeenShip {
  id: string;
  trackId: number;
  /** From 0 to 1. */
  confidence: number;
  framesSeen: number;
  /** Degrees from the bow, to starboard positive. */
  relativeBearing: number | null;
  /** Degrees true, at the moment of the picture. */
  bearing: number | null;
  /** So large no ship looks from farther away; null without an angle of view. */
  farthestNm: number | null;
  seenAt: number;
  /** As parts of the picture, from 0 to 1. */
  box: Box;
}

export interface Box {
  left: number;
  top: number;
  width: number;
  height: number;
}

export interface ShipDetectionStatus {
  state: 'stopped' | 'downloading' | 'starting' | 'running' | 'error';
  message: ServiceMessage;
  modelLoaded?: boolean;
  panoConnected?: boolean;
  ptzConnected?: boolean;
  /** Isn't installed: how many bytes have to be fetched. */
  offeredBytes?: number;
  /** Percent, while downloading. */
  progress?: number;
  /** Where it answers. */
  port?: number;
}

export type CameraConfig = v.InferOutput<typeof CameraConfig>;
export type Blind = (typeof BLIND)[number];
export type CameraFault = (typeof CAMERA_FAULTS)[number];
export type DetectionHealth = v.InferOutput<typeof DetectionHealth>;
