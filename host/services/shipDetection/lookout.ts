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
import { CameraFeed, type TimedPicture } from './cameraFeed';
import { readDemonstration } from './demonstration';
import { crossedOut, framesAround } from './drawnPicture';
import { findHorizon, SMALL_WIDTH } from './horizon';
import { isNight } from './night';
import { type Image, loadPackage, type PackageFolders } from './packages';
import { passwordsOf } from './passwords';
import { openShipSearch, type ShipSearch } from './shipSearch';
import { follow, NO_TRACKS, SLOWEST_MS, SURE_AFTER, shipsAt, shipToWatch } from './tracks';
import type { Picture } from './view';

/** The page waits 10 s for an answer. */
const PATIENCE_MS = 7000;
const KEEPING_MS = 2000;
const AGAIN_MS = 5000;
/** The movable eye follows a ship in steps of this size: each one blurs its picture. */
const STEADY_DEG = 3;
/** How much of its picture the ship is to fill, and how close the eye goes for that. */
const PART_FILLED = 0.3;
const MOST_ZOOM = 20;
/** How long the boat's data from the page are remembered. */
const MEMORY_MS = 30_000;

export interface LookoutFolders extends PackageFolders {
  captures: string;
}

interface SearchedPicture extends TimedPicture {
  isDark: boolean;
  /** When a horizon was seen for the last time. A pitching boat loses it for a moment. */
  horizonAt: number | null;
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
  private attitudes: Attitude[] = [];
  private hasSun: boolean | null = null;
  private watching: { since: number; cancel: AbortController } | null = null;
  private search: ShipSearch | null = null;
  private searched: SearchedPicture | null = null;
  private tracks = NO_TRACKS;
  /** The ship that the sailor has pressed. */
  private pressedId: string | null = null;
  /** Where the movable eye was turned to last. */
  private watched: { id: string; panDeg: number } | null = null;
  private isTurning = false;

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
    if (this.searched.isDark) return 'dark';
    const { at, horizonAt } = this.searched;
    const isClear = horizonAt !== null && at - horizonAt < FRESH_MS;
    return isClear || shipsAt(this.tracks, at).length > 0 ? null : 'noHorizon';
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

  /** How the boat stands now, and whether the sun is up there. */
  tellBoat(boat: Omit<Attitude, 'at'>, hasSun: boolean | null): void {
    const at = Date.now();
    this.attitudes = [...this.attitudes.filter((told) => at - told.at < MEMORY_MS), { ...boat, at }];
    this.hasSun = hasSun;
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
    const small = await this.pixels(this.sharp(jpeg).resize(SMALL_WIDTH));
    const { headingDeg, heelDeg } = attitudeAt(this.attitudes, at);
    const horizon = findHorizon(small, heelDeg);
    const pose = { at, headingDeg, heelDeg: horizon?.heelDeg ?? heelDeg ?? 0 };
    const picture = await this.pixels(this.sharp(jpeg));
    const { width, height } = picture;
    const { confidenceThreshold: confidence, viewAngleDeg } = camera.config;
    const horizonY = (horizon?.y ?? 0) * width;
    const ships = await search.search({ picture, heelDeg: pose.heelDeg, horizonY, confidence });
    if (signal.aborted || feed !== this.feed) return;
    const before = this.searched;
    this.searched = {
      jpeg,
      at,
      isDark: isNight(small, camera.isDemonstration || this.hasSun),
      horizonAt: horizon ? at : (before?.horizonAt ?? null),
      count: before && at - before.at < SLOWEST_MS ? before.count + 1 : 1,
    };
    this.tracks = follow(this.tracks, ships, { width, height, viewAngleDeg }, pose);
    void this.turnToShip(camera);
  }

  /** Turns the movable eye, if the sailor wants that, whenever its ship has moved on. */
  private async turnToShip(camera: Camera): Promise<void> {
    if (!camera.config.autoTrack || !camera.movableEye || this.isTurning) return;
    const ship = shipToWatch(this.ships, this.pressedId, this.watched?.id ?? null);
    if (!ship || ship.relativeBearing === null) return;
    const { id, relativeBearing: panDeg, box } = ship;
    if (this.watched?.id === id && Math.abs(this.watched.panDeg - panDeg) < STEADY_DEG) return;
    this.isTurning = true;
    try {
      const fills = Math.max(box.width, box.height);
      if (await camera.point(panDeg, Math.min(MOST_ZOOM, PART_FILLED / fills))) this.watched = { id, panDeg };
    } catch (error) {
      console.warn('The camera did not turn:', error);
    } finally {
      this.isTurning = false;
    }
  }

  /** The sailor has pressed a ship, or let go of it with null. */
  press(id: string | null): void {
    this.pressedId = id;
  }

  private async pixels(image: Image): Promise<Picture> {
    const { data, info } = await image.removeAlpha().raw().toBuffer({ resolveWithObject: true });
    return { width: info.width, height: info.height, rgb: new Uint8Array(data) };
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
    const { headingDeg } = attitudeAt(this.attitudes, Date.now());
    if (!this.camera || headingDeg === null) return false;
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
