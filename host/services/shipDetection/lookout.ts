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
import { Camera } from './camera';
import { CameraFeed, type TimedPicture } from './cameraFeed';
import { readDemonstration } from './demonstration';
import { crossedOut, framesAround } from './drawnPicture';
import { loadPackage, type PackageFolders } from './packages';
import { passwordsOf } from './passwords';
import { openShipSearch, type ShipSearch } from './shipSearch';
import { follow, NO_TRACKS, type Pose, SLOWEST_MS, SURE_AFTER, shipsAt } from './tracks';

/** Darker pictures, of 255, show no ship to the model. */
const DARK = 50;
/** The page waits 10 s for an answer. */
const PATIENCE_MS = 7000;
const KEEPING_MS = 2000;
const AGAIN_MS = 5000;

export interface LookoutFolders extends PackageFolders {
  captures: string;
}

interface SearchedPicture extends TimedPicture {
  isDark: boolean;
  /** How many were searched up to this one, without a long break. */
  count: number;
}

/** Looks for ships in the pictures of one camera. */
export class Lookout {
  private readonly folders: LookoutFolders;
  private readonly sharp;
  private readonly passwords;
  private camera: Camera | null = null;
  private feed: CameraFeed | null = null;
  private pose: Pose = { at: 0, headingDeg: null, heelDeg: 0 };
  private watching: { since: number; cancel: AbortController } | null = null;
  private search: ShipSearch | null = null;
  private searched: SearchedPicture | null = null;
  private tracks = NO_TRACKS;

  constructor(folders: LookoutFolders) {
    this.folders = folders;
    this.sharp = loadPackage(folders.packages, 'sharp');
    this.passwords = passwordsOf(folders.packages);
  }

  /** Why no ship can be seen now; null while it looks out. */
  get blind(): Blind | null {
    if (!this.feed) return 'noCamera';
    if (!this.watching) return 'off';
    if (!this.feed.picture) return this.feed.fault ? 'lost' : 'connecting';
    if (!this.feed.isFresh) return 'lost';
    if (!this.searched || this.searched.count < SURE_AFTER) return 'starting';
    if (Date.now() - this.searched.at > SLOWEST_MS) return 'starting';
    return this.searched.isDark ? 'dark' : null;
  }

  get ships() {
    return this.blind || !this.searched ? [] : shipsAt(this.tracks, this.searched.at);
  }

  get followed() {
    return this.tracks.tracks;
  }

  get health(): DetectionHealth {
    const age = (at: number | undefined) => (at === undefined ? null : Date.now() - at);
    const isConnected = this.feed?.isFresh ?? false;
    return {
      modelLoaded: this.search !== null,
      panoConnected: isConnected,
      ptzConnected: isConnected && Boolean(this.camera?.movableEye),
      detectionsCount: this.ships.length,
      enabled: this.watching !== null,
      isDemonstration: this.camera?.isDemonstration ?? false,
      blind: this.blind,
      fault: isConnected ? null : (this.feed?.fault ?? null),
      pictureAgeMs: age(this.feed?.picture?.at),
      searchedAgeMs: age(this.searched?.at),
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

  /** Loads the model, which takes a moment. */
  async load(): Promise<void> {
    this.search = await openShipSearch(this.folders);
  }

  /** How the boat stands now. */
  tellPose(headingDeg: number | null, heelDeg: number | null): void {
    this.pose = { at: Date.now(), headingDeg, heelDeg: heelDeg ?? 0 };
  }

  /**
   * Takes another camera. Resolves at its first picture, or with what is wrong. A camera that works stays until the new
   * one does; else the new one is tried on.
   */
  async configure(
    config: CameraConfig,
  ): Promise<{ isPasswordKept: boolean | null } | { fault: CameraFault }> {
    const camera = new Camera(config, this.passwords);
    const read = camera.isDemonstration ? readDemonstration(config.host, this.sharp) : camera.readAhead;
    const feed = new CameraFeed(read);
    if (!this.feed?.isFresh || this.camera?.isDemonstration) this.take(camera, feed);
    const patience = AbortSignal.timeout(PATIENCE_MS);
    while (!feed.picture && !feed.fault && !feed.isClosed && !patience.aborted) await feed.next(patience);
    if (!feed.picture || feed.isClosed) {
      if (feed !== this.feed) feed.close();
      return { fault: feed.fault ?? 'unreachable' };
    }
    if (feed !== this.feed) this.take(camera, feed);
    // The system may ask the sailor first, and the page doesn't wait so long.
    return { isPasswordKept: await Promise.race([camera.keepPassword(), pause(KEEPING_MS, false)]) };
  }

  private take(camera: Camera, feed: CameraFeed): void {
    this.feed?.close();
    this.camera = camera;
    this.feed = feed;
    this.searched = null;
    this.tracks = NO_TRACKS;
  }

  watch(isWanted: boolean): void {
    if (isWanted === (this.watching !== null)) return;
    this.watching?.cancel.abort();
    this.watching = isWanted ? { since: Date.now(), cancel: new AbortController() } : null;
    this.searched = null;
    this.tracks = NO_TRACKS;
    if (this.watching) void this.searchPictures(this.watching.cancel.signal);
  }

  private async searchPictures(signal: AbortSignal): Promise<void> {
    while (!signal.aborted) {
      try {
        this.search ??= await openShipSearch(this.folders);
        await this.searchNewest(this.search, signal);
        await pause(this.camera?.config.detectionInterval, undefined, { signal });
      } catch (error) {
        if (signal.aborted) return;
        console.error('The search for ships broke off:', error);
        this.search?.close();
        this.search = null;
        await pause(AGAIN_MS, undefined, { signal }).catch(() => {});
      }
    }
  }

  private async searchNewest(search: ShipSearch, signal: AbortSignal): Promise<void> {
    const { feed, camera } = this;
    if (!feed?.picture || !camera || feed.picture.at === this.searched?.at) return;
    const { jpeg, at } = feed.picture;
    const isTold = at - this.pose.at < FRESH_MS;
    const pose = isTold ? { ...this.pose, at } : { at, headingDeg: null, heelDeg: 0 };
    const { data, info } = await this.sharp(jpeg).removeAlpha().raw().toBuffer({ resolveWithObject: true });
    const { width, height } = info;
    const picture = { width, height, rgb: new Uint8Array(data) };
    const { confidenceThreshold: confidence, viewAngleDeg } = camera.config;
    const { ships, brightness } = await search.search({ picture, heelDeg: pose.heelDeg, confidence });
    if (signal.aborted || feed !== this.feed) return;
    const { searched } = this;
    const count = searched && at - searched.at < SLOWEST_MS ? searched.count + 1 : 1;
    this.searched = { jpeg, at, isDark: brightness < DARK, count };
    this.tracks = follow(this.tracks, ships, { width, height, viewAngleDeg }, pose);
  }

  /** The newest picture as it came, or the one that was searched last, with frames round its ships. */
  async picture(isFramed: boolean, chosen?: string): Promise<Buffer | null> {
    const shown = this.shown(isFramed);
    return shown && this.draw(shown, chosen);
  }

  /** On a newer picture the frames would stand beside the ships, since the boat yaws. */
  private shown(isFramed: boolean): TimedPicture | null {
    return isFramed && !this.blind ? this.searched : (this.feed?.picture ?? null);
  }

  private async draw(picture: TimedPicture, chosen?: string): Promise<Buffer> {
    const { jpeg } = picture;
    const isLost = !this.feed?.isFresh;
    if (!isLost && picture !== this.searched) return jpeg;
    const size = await this.sharp(jpeg).metadata();
    const input = isLost ? crossedOut(size) : framesAround(this.ships, size, chosen);
    return this.sharp(jpeg).composite([{ input }]).jpeg({ quality: 80 }).toBuffer();
  }

  /** Picture after picture until nobody takes them any more. The last one of a lost camera comes again, crossed out. */
  async *pictures(isFramed: boolean): AsyncGenerator<Buffer> {
    let last: TimedPicture | null = null;
    for (;;) {
      const shown: TimedPicture | null = this.shown(isFramed) ?? last;
      if (!shown) return;
      if (shown !== last || !this.feed?.isFresh) yield await this.draw(shown);
      last = shown;
      await this.feed?.next(AbortSignal.timeout(1000));
    }
  }

  /** The same of the eye that moves, which is read only while somebody looks. */
  async *movablePictures(): AsyncGenerator<Buffer> {
    if (!this.camera?.movableEye) return;
    const feed = new CameraFeed(this.camera.readMovable);
    try {
      await feed.next(AbortSignal.timeout(PATIENCE_MS));
      while (feed.isFresh && feed.picture) {
        yield feed.picture.jpeg;
        await feed.next(AbortSignal.timeout(FRESH_MS));
      }
    } finally {
      feed.close();
    }
  }

  /** False when there is nothing to turn, or no heading to turn it by. */
  async point(bearing: number, zoom: number): Promise<boolean> {
    const { headingDeg, at } = this.pose;
    if (!this.camera || headingDeg === null || Date.now() - at > FRESH_MS) return false;
    return this.camera.point(((bearing - headingDeg + 540) % 360) - 180, zoom);
  }

  /** Keeps the newest picture as a file. */
  async capture(): Promise<{ filename: string; folder: string } | null> {
    const picture = await this.picture(true);
    if (!picture) return null;
    const folder = this.folders.captures;
    const filename = `${new Date().toISOString().slice(0, 19).replaceAll(':', '-')}Z.jpg`;
    await mkdir(folder, { recursive: true });
    await writeFile(join(folder, filename), picture);
    return { filename, folder };
  }
}
