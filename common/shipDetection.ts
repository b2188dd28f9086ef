import * as v from 'valibot';
import type { ServiceMessage } from './servicesRegistry';

// Interface between the page and the detection server, a program that looks for ships in the camera's image.

export const DETECTION_SERVER_PORT = 8044;

/**
 * Maximum age of a current image. An older one is shown with its age. A ship that hasn't been detected for this long is
 * removed.
 */
export const FRESH_MS = 5000;

/** Camera address that selects a drawn sea with ships instead of a camera. */
export const DEMONSTRATION = 'debug://';

/** Upper limit of `confidenceThreshold`: the model's confidence is seldom higher, even for a ship in plain sight. */
export const MAX_CONFIDENCE = 0.45;

/**
 * The camera and how to look for ships in its image. `host` is the camera's address, a whole stream address, or `DEMONSTRATION`.
 * {password} in a stream address is replaced by the password.
 */
export const CameraConfig = v.object({
  host: v.pipe(v.string(), v.trim(), v.nonEmpty()),
  /** ONVIF port of the camera. */
  port: v.optional(v.pipe(v.number(), v.integer(), v.minValue(1), v.maxValue(65535)), 80),
  username: v.optional(v.string(), ''),
  /** When empty, the password in the system's keychain is used. */
  password: v.optional(v.string(), ''),
  /** Horizontal angle of view. Without it ships have no bearing. */
  viewAngleDeg: v.optional(v.nullable(v.pipe(v.number(), v.minValue(5), v.maxValue(170))), null),
  confidenceThreshold: v.optional(
    v.pipe(
      v.number(),
      v.minValue(0.1),
      v.transform((wanted) => Math.min(wanted, MAX_CONFIDENCE)),
    ),
    0.4,
  ),
  /** Points the camera's second, movable lens (PTZ), if it has one, at the most important ship. */
  autoTrack: v.optional(v.boolean(), true),
  /** Pause between two detection runs, in milliseconds. */
  detectionInterval: v.optional(v.pipe(v.number(), v.minValue(0), v.maxValue(60_000)), 500),
});

/** Reasons why the camera can't detect ships at the moment. */
export const BLIND = [
  'off',
  'noCamera',
  'connecting',
  'lost',
  /** The sun is down, or the image is dark. */
  'dark',
  /** Fog, or something on the lens. */
  'noHorizon',
  'starting',
] as const;
/** Reasons why there is no image. */
export const CAMERA_FAULTS = [
  'ffmpegMissing',
  'passwordNeeded',
  'passwordWrong',
  'unreachable',
  'noStream',
] as const;

/** Response of `GET /health`. Other detection servers than ours send only the first four fields. */
export const DetectionHealth = v.object({
  modelLoaded: v.boolean(),
  /** Whether the camera's fixed lens sends images, and whether it also has a movable one. */
  panoConnected: v.boolean(),
  ptzConnected: v.boolean(),
  detectionsCount: v.optional(v.number(), 0),
  /** Whether detection is switched on, even if the camera shows nothing. */
  enabled: v.optional(v.boolean(), true),
  /** The image is the drawn sea of `DEMONSTRATION`. */
  isDemonstration: v.optional(v.boolean(), false),
  blind: v.optional(v.nullable(v.picklist(BLIND)), null),
  fault: v.optional(v.nullable(v.picklist(CAMERA_FAULTS)), null),
  pictureAgeMs: v.optional(v.nullable(v.number()), null),
  /** Age of the latest image in which the model has looked for ships. */
  searchedAgeMs: v.optional(v.nullable(v.number()), null),
});

/** A ship detected in the image. Its type, distance and course are unknown. */
export interface SeenShip {
  id: string;
  trackId: number;
  /** From 0 to 1. */
  confidence: number;
  framesSeen: number;
  /** Degrees from the bow, positive to starboard. */
  relativeBearing: number | null;
  /** Degrees true, at the time of the image. */
  bearing: number | null;
  /** Upper limit of its distance, from its size in the image; null without an angle of view. */
  farthestNm: number | null;
  seenAt: number;
  /** As fractions of the image's width and height. */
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
  /** Download size of the detection program while it isn't installed. */
  offeredBytes?: number;
  /** Percent, while downloading. */
  progress?: number;
  /** Port that the detection program listens on. */
  port?: number;
}

export type CameraConfig = v.InferOutput<typeof CameraConfig>;
export type Blind = (typeof BLIND)[number];
export type CameraFault = (typeof CAMERA_FAULTS)[number];
export type DetectionHealth = v.InferOutput<typeof DetectionHealth>;
