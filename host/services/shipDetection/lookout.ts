import { mkdir, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';
import {
  type Blind,
  type CameraConfig,
  type CameraFault,
  type DetectionHealth,
  FRESH_MS,
} from '../../../common/shipDetection';
import { type Attitude, attitudeAt } from './attitude';
import { Camera } from './camera';
import { CameraFeed, type TimedImage } from './cameraFeed';
import { readDemonstration } from './demonstration';
import { findHorizon, SMALL_WIDTH } from './horizon';
import { isNight } from './night';
import { crossOverlay, framesAround } from './overlays';
import { loadPackage, type PackageFolders, type SharpImage } from './packages';
import { openPasswords } from './passwords';
import { openShipSearch, type ShipSearch } from './shipSearch';
import { follow, NO_TRACKS, SLOWEST_MS, SURE_AFTER, shipsAt, shipToWatch } from './tracks';
import type { RgbImage } from './view';

/**
 * Timeout for a camera's first image. Together with `PASSWORD_TIMEOUT_MS` it must be less than the 10 s that the page waits.
 */
const FIRST_IMAGE_TIMEOUT_MS = 7000;
const PASSWORD_TIMEOUT_MS = 2000;
const RETRY_MS = 5000;
/** The movable lens only turns when the ship that it follows has moved this far, because each turn blurs the image. */
const MIN_TURN_DEG = 3;
/** The fraction of the image that the ship should fill after zooming in. */
const WANTED_SHARE = 0.3;
/** The strongest zoom that is used. */
const MAX_ZOOM = 20;
/** Age at which earlier attitudes of the boat are dropped. */
const ATTITUDES_KEPT_MS = 30_000;

export interface LookoutFolders extends PackageFolders {
  captures: string;
}

interface SearchedImage extends TimedImage {
  isDark: boolean;
  /** When the horizon was last found. When the boat pitches, the horizon can leave the image for a moment. */
  horizonTimeMs: number | null;
  /** Number of images that were searched in a row, without a long break. */
  count: number;
}

/** Detects ships in the images of a camera and follows them. */
export class Lookout {
  private readonly folders: LookoutFolders;
  private readonly sharp;
  private readonly passwords;
  private camera: Camera | null = null;
  private feed: CameraFeed | null = null;
  private attitudes: Attitude[] = [];
  private hasSun: boolean | null = null;
  /** Null while the detection is switched off. */
  private watching: { since: number; cancel: AbortController } | null = null;
  private search: ShipSearch | null = null;
  private searched: SearchedImage | null = null;
  private tracks = NO_TRACKS;
  /** The ship that the sailor has selected. */
  private selectedId: string | null = null;
  /** The ship that the movable lens was turned to last. */
  private watched: { id: string; panDeg: number } | null = null;
  private isTurning = false;

  constructor(folders: LookoutFolders) {
    this.folders = folders;
    this.sharp = loadPackage(folders.packages, 'sharp');
    this.passwords = openPasswords(folders.packages);
  }

  /** Why no ships can be detected now; null while the detection works. */
  get blind(): Blind | null {
    if (!this.feed) return 'noCamera';
    if (!this.watching) return 'off';
    if (!this.feed.image) return this.feed.fault ? 'lost' : 'connecting';
    if (!this.feed.isFresh) return 'lost';
    if (!this.searched || this.searched.count < SURE_AFTER) return 'starting';
    if (Date.now() - this.searched.timeMs > SLOWEST_MS) return 'starting';
    if (this.searched.isDark) return 'dark';
    const { timeMs, horizonTimeMs } = this.searched;
    const isClear = horizonTimeMs !== null && timeMs - horizonTimeMs < FRESH_MS;
    return isClear || shipsAt(this.tracks, timeMs).length > 0 ? null : 'noHorizon';
  }

  get ships() {
    return this.blind || !this.searched ? [] : shipsAt(this.tracks, this.searched.timeMs);
  }

  /** All tracks, also those of single detections and of ships that have gone. */
  get followed() {
    return this.tracks.tracks;
  }

  get health(): DetectionHealth {
    const ageMs = (image: TimedImage | null | undefined) => (image ? Date.now() - image.timeMs : null);
    const isConnected = this.feed?.isFresh ?? false;
    return {
      modelLoaded: this.search !== null,
      panoConnected: isConnected,
      ptzConnected: isConnected && Boolean(this.camera?.movableLens),
      detectionsCount: this.ships.length,
      enabled: this.watching !== null,
      isDemonstration: this.camera?.isDemonstration ?? false,
      blind: this.blind,
      fault: isConnected ? null : (this.feed?.fault ?? null),
      pictureAgeMs: ageMs(this.feed?.image),
      searchedAgeMs: ageMs(this.searched),
    };
  }

  get isConfigured(): boolean {
    return this.camera !== null;
  }

  get stats() {
    const minutes = this.watching ? (Date.now() - this.watching.since) / 60_000 : 0;
    const { count } = this.tracks;
    return { totalDetections: count, avgDetectionsPerMinute: minutes > 0 ? count / Math.max(1, minutes) : 0 };
  }

  /** Loads the detector's model, which takes some seconds. */
  async load(): Promise<void> {
    this.search = await openShipSearch(this.folders);
  }

  /** Stores the boat's current heading and heel, and whether the sun is up at its position. */
  updateBoat(attitude: Omit<Attitude, 'timeMs'>, hasSun: boolean | null): void {
    const timeMs = Date.now();
    const recent = this.attitudes.filter((earlier) => timeMs - earlier.timeMs < ATTITUDES_KEPT_MS);
    this.attitudes = [...recent, { ...attitude, timeMs }];
    this.hasSun = hasSun;
  }

  /**
   * Changes the camera. Resolves at its first image, or with a fault after some seconds. A working camera is only replaced
   * once the new one works. If no camera works yet, the new one is kept even with a fault, and its connection is retried.
   */
  async configure(
    config: CameraConfig,
  ): Promise<{ isPasswordKept: boolean | null } | { fault: CameraFault }> {
    const camera = new Camera(config, this.passwords);
    const read = camera.isDemonstration ? readDemonstration(config.host, this.sharp) : camera.readAhead;
    const feed = new CameraFeed(read);
    if (!this.feed?.isFresh || this.camera?.isDemonstration) this.switchTo(camera, feed);
    const timeout = AbortSignal.timeout(FIRST_IMAGE_TIMEOUT_MS);
    while (!feed.image && !feed.fault && !feed.isClosed && !timeout.aborted) await feed.next(timeout);
    if (!feed.image || feed.isClosed) {
      if (feed !== this.feed) feed.close();
      return { fault: feed.fault ?? 'unreachable' };
    }
    if (feed !== this.feed) this.switchTo(camera, feed);
    // The system may ask the sailor for permission, which takes longer than the page waits.
    const isPasswordKept = await Promise.race([camera.keepPassword(), pause(PASSWORD_TIMEOUT_MS, false)]);
    return { isPasswordKept };
  }

  private switchTo(camera: Camera, feed: CameraFeed): void {
    this.feed?.close();
    this.camera = camera;
    this.feed = feed;
    this.searched = null;
    this.tracks = NO_TRACKS;
  }

  /** Switches the detection on or off. */
  watch(isWanted: boolean): void {
    if (isWanted === (this.watching !== null)) return;
    this.watching?.cancel.abort();
    this.watching = isWanted ? { since: Date.now(), cancel: new AbortController() } : null;
    this.searched = null;
    this.tracks = NO_TRACKS;
    if (this.watching) void this.searchImages(this.watching.cancel.signal);
  }

  private async searchImages(signal: AbortSignal): Promise<void> {
    while (!signal.aborted) {
      try {
        this.search ??= await openShipSearch(this.folders);
        await this.searchNewest(this.search, signal);
        await pause(this.camera?.config.detectionInterval, undefined, { signal });
      } catch (error) {
        if (signal.aborted) return;
        console.error('The ship detection has failed and starts again:', error);
        this.search?.close();
        this.search = null;
        await pause(RETRY_MS, undefined, { signal }).catch(() => {});
      }
    }
  }

  private async searchNewest(search: ShipSearch, signal: AbortSignal): Promise<void> {
    const { feed, camera } = this;
    if (!feed?.image || !camera || feed.image.timeMs === this.searched?.timeMs) return;
    const { jpeg, timeMs } = feed.image;
    const small = await this.pixels(this.sharp(jpeg).resize(SMALL_WIDTH));
    const { headingDeg, heelDeg } = attitudeAt(this.attitudes, timeMs);
    const horizon = findHorizon(small, heelDeg);
    const pose = { timeMs, headingDeg, heelDeg: horizon?.heelDeg ?? heelDeg ?? 0 };
    const image = await this.pixels(this.sharp(jpeg));
    const { width, height } = image;
    const { confidenceThreshold: confidence, viewAngleDeg } = camera.config;
    const horizonY = (horizon?.y ?? 0) * width;
    const ships = await search.search({ image, heelDeg: pose.heelDeg, horizonY, confidence });
    if (signal.aborted || feed !== this.feed) return;
    const previous = this.searched;
    this.searched = {
      jpeg,
      timeMs,
      isDark: isNight(small, camera.isDemonstration || this.hasSun),
      horizonTimeMs: horizon ? timeMs : (previous?.horizonTimeMs ?? null),
      count: previous && timeMs - previous.timeMs < SLOWEST_MS ? previous.count + 1 : 1,
    };
    this.tracks = follow(this.tracks, ships, { width, height, viewAngleDeg }, pose);
    void this.turnToShip(camera);
  }

  /** Points the movable lens at the most important ship, if automatic tracking is on. */
  private async turnToShip(camera: Camera): Promise<void> {
    if (!camera.config.autoTrack || !camera.movableLens || this.isTurning) return;
    const ship = shipToWatch(this.ships, this.selectedId, this.watched?.id ?? null);
    if (!ship || ship.relativeBearing === null) return;
    const { id, relativeBearing: panDeg, box } = ship;
    if (this.watched?.id === id && Math.abs(this.watched.panDeg - panDeg) < MIN_TURN_DEG) return;
    this.isTurning = true;
    try {
      const share = Math.max(box.width, box.height);
      const hasTurned = await camera.point(panDeg, Math.min(MAX_ZOOM, WANTED_SHARE / share));
      if (hasTurned) this.watched = { id, panDeg };
    } catch (error) {
      console.warn('The movable lens could not be pointed at the ship:', error);
    } finally {
      this.isTurning = false;
    }
  }

  /** Selects the ship that the movable lens should follow; null clears the selection. */
  select(id: string | null): void {
    this.selectedId = id;
  }

  private async pixels(image: SharpImage): Promise<RgbImage> {
    const { data, info } = await image.removeAlpha().raw().toBuffer({ resolveWithObject: true });
    return { width: info.width, height: info.height, rgb: new Uint8Array(data) };
  }

  /** The newest image, or with `isFramed` the last searched one with frames round its ships. */
  async image(isFramed: boolean, selectedId?: string): Promise<Buffer | null> {
    const image = this.imageToShow(isFramed);
    return image && this.draw(image, selectedId);
  }

  /** The frames belong to the searched image: in a newer one they would miss the ships, because the boat yaws. */
  private imageToShow(isFramed: boolean): TimedImage | null {
    return isFramed && !this.blind ? this.searched : (this.feed?.image ?? null);
  }

  private async draw(image: TimedImage, selectedId?: string): Promise<Buffer> {
    const { jpeg } = image;
    const isLost = !this.feed?.isFresh;
    if (!isLost && image !== this.searched) return jpeg;
    const size = await this.sharp(jpeg).metadata();
    const input = isLost ? crossOverlay(size) : framesAround(this.ships, size, selectedId);
    return this.sharp(jpeg).composite([{ input }]).jpeg({ quality: 80 }).toBuffer();
  }

  /** An endless stream of images. While the camera is lost it repeats the last one, crossed out. */
  async *images(isFramed: boolean): AsyncGenerator<Buffer> {
    let last: TimedImage | null = null;
    for (;;) {
      const image: TimedImage | null = this.imageToShow(isFramed) ?? last;
      if (!image) return;
      if (image !== last || !this.feed?.isFresh) yield await this.draw(image);
      last = image;
      await this.feed?.next(AbortSignal.timeout(1000));
    }
  }

  /** The stream of the movable lens, which is only connected while the stream is read. */
  async *movableImages(): AsyncGenerator<Buffer> {
    if (!this.camera?.movableLens) return;
    const feed = new CameraFeed(this.camera.readMovable);
    try {
      await feed.next(AbortSignal.timeout(FIRST_IMAGE_TIMEOUT_MS));
      while (feed.isFresh && feed.image) {
        yield feed.image.jpeg;
        await feed.next(AbortSignal.timeout(FRESH_MS));
      }
    } finally {
      feed.close();
    }
  }

  /** Points the movable lens at a true bearing. False if there is no such lens, or the heading is unknown. */
  async point(bearing: number, zoom: number): Promise<boolean> {
    const { headingDeg } = attitudeAt(this.attitudes, Date.now());
    if (!this.camera || headingDeg === null) return false;
    return this.camera.point(((bearing - headingDeg + 540) % 360) - 180, zoom);
  }

  /** Saves the current image as a file. Null when there is none. */
  async capture(): Promise<{ filename: string; folder: string } | null> {
    const image = await this.image(true);
    if (!image) return null;
    const folder = this.folders.captures;
    const filename = `${new Date().toISOString().slice(0, 19).replaceAll(':', '-')}Z.jpg`;
    await mkdir(folder, { recursive: true });
    await writeFile(join(folder, filename), image);
    return { filename, folder };
  }
}
