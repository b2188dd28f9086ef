import { mkdir, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';
import {
  type Blind,
  type CameraConfig,
  type CameraFault,
  DEMONSTRATION,
  type DetectionHealth,
  FRESH_MS,
} from '../../../common/shipDetection';
import { readCamera } from './camera';
import { CameraFeed, type ReadPictures, type TimedPicture } from './cameraFeed';
import { readDemonstration } from './demonstration';
import { crossedOut, framesAround, type Size } from './drawnPicture';
import { type CameraEye, type CameraLogin, findEyes, LoginRefused, pointEye } from './onvif';
import { loadPackage, type PackageFolders } from './packages';
import { passwordsOf } from './passwords';
import { openShipSearch, type ShipSearch } from './shipSearch';
import { follow, NO_TRACKS, type Pose, SURE_AFTER, shipsAt } from './tracks';

/** Darker pictures, of 255, show no ship to the model. */
const DARK = 50;
/** A slow computer takes some seconds for a picture. */
const SEARCH_MS = 10_000;
/** The page waits 10 s for an answer. */
const PATIENCE_MS = 9000;
const AGAIN_MS = 5000;

export interface LookoutFolders extends PackageFolders {
  captures: string;
}

interface SearchedPicture extends TimedPicture {
  isDark: boolean;
  /** How many were searched up to this one. */
  count: number;
}

/** Looks for ships in the pictures of one camera. */
export class Lookout {
  private readonly folders: LookoutFolders;
  private readonly sharp;
  private readonly passwords;
  private config: CameraConfig | null = null;
  private feed: CameraFeed | null = null;
  private eyes: CameraEye[] = [];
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
    const now = Date.now();
    if (!this.feed) return 'noCamera';
    if (!this.watching) return 'off';
    if (!this.feed.picture) return this.feed.fault ? 'lost' : 'connecting';
    if (now - this.feed.picture.at > FRESH_MS) return 'lost';
    if (!this.searched || this.searched.count < SURE_AFTER || now - this.searched.at > SEARCH_MS) {
      return 'starting';
    }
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
    return {
      modelLoaded: this.search !== null,
      panoConnected: this.isConnected,
      ptzConnected: this.isConnected && this.movableEye !== null,
      detectionsCount: this.ships.length,
      enabled: this.watching !== null,
      isDemonstration: this.config !== null && isDemonstration(this.config),
      blind: this.blind,
      fault: this.isConnected ? null : (this.feed?.fault ?? null),
      pictureAgeMs: age(this.feed?.picture?.at),
      searchedAgeMs: age(this.searched?.at),
    };
  }

  get isConfigured(): boolean {
    return this.config !== null;
  }

  get stats() {
    const minutes = this.watching ? (Date.now() - this.watching.since) / 60_000 : 0;
    const { count } = this.tracks;
    return { totalDetections: count, avgDetectionsPerMinute: minutes > 0 ? count / Math.max(1, minutes) : 0 };
  }

  private get isConnected(): boolean {
    return this.feed?.picture ? Date.now() - this.feed.picture.at <= FRESH_MS : false;
  }

  /** The one that looks out never turns away. */
  private get movableEye() {
    return this.eyes.slice(1).find(({ movable }) => movable) ?? null;
  }

  /** Loads the model, which takes a moment. */
  async load(): Promise<void> {
    this.search = await openShipSearch(this.folders);
  }

  /** How the boat stands now. */
  tellPose(headingDeg: number | null, heelDeg: number | null): void {
    this.pose = { at: Date.now(), headingDeg, heelDeg: heelDeg ?? 0 };
  }

  /** Takes another camera. Resolves at its first picture, or with what is wrong; it goes on trying all the same. */
  async configure(
    config: CameraConfig,
  ): Promise<{ isPasswordKept: boolean | null } | { fault: CameraFault }> {
    this.feed?.close();
    this.config = config;
    this.eyes = [];
    this.searched = null;
    this.tracks = NO_TRACKS;
    const feed = new CameraFeed(this.readerOf(config));
    this.feed = feed;
    const patience = AbortSignal.timeout(PATIENCE_MS);
    while (!feed.picture && !feed.fault && this.feed === feed && !patience.aborted) await feed.next(patience);
    if (!feed.picture) return { fault: feed.fault ?? 'unreachable' };
    if (!config.password) return { isPasswordKept: null };
    const isKept = this.passwords.keep(accountOf(config), config.password);
    return { isPasswordKept: await Promise.race([isKept, pause(PATIENCE_MS / 3, false)]) };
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
        await pause(this.config?.detectionInterval, undefined, { signal });
      } catch (error) {
        if (signal.aborted) return;
        console.error('The search for ships broke off:', error);
        this.search = null;
        await pause(AGAIN_MS, undefined, { signal }).catch(() => {});
      }
    }
  }

  private async searchNewest(search: ShipSearch, signal: AbortSignal): Promise<void> {
    const { feed, config } = this;
    if (!feed?.picture || !config || feed.picture.at === this.searched?.at) return;
    const { jpeg, at } = feed.picture;
    const isTold = at - this.pose.at < FRESH_MS;
    const pose = isTold ? { ...this.pose, at } : { at, headingDeg: null, heelDeg: 0 };
    const { data, info } = await this.sharp(jpeg).removeAlpha().raw().toBuffer({ resolveWithObject: true });
    const { width, height } = info;
    const picture = { width, height, rgb: new Uint8Array(data) };
    const { confidenceThreshold: confidence, viewAngleDeg } = config;
    const { ships, brightness } = await search.search({ picture, heelDeg: pose.heelDeg, confidence });
    if (signal.aborted || feed !== this.feed) return;
    this.searched = { jpeg, at, isDark: brightness < DARK, count: 1 + (this.searched?.count ?? 0) };
    this.tracks = follow(this.tracks, ships, { width, height, viewAngleDeg }, pose);
  }

  private readerOf(config: CameraConfig): ReadPictures {
    if (isDemonstration(config)) return readDemonstration(config.host, this.sharp);
    return (onPicture, signal) =>
      this.read(
        config,
        async (login) => {
          if (config.host.includes('://')) return config.host;
          this.eyes = await findEyes(login);
          return this.eyes[0]?.address ?? null;
        },
        onPicture,
        signal,
      );
  }

  private async read(
    config: CameraConfig,
    find: (login: CameraLogin) => Promise<string | null>,
    onPicture: (jpeg: Buffer) => void,
    signal: AbortSignal,
  ): Promise<CameraFault> {
    const login = await this.loginOf(config);
    const refused = login.password ? 'passwordWrong' : 'passwordNeeded';
    try {
      const address = await find(login);
      if (!address) return 'noStream';
      const fault = await readCamera(withLogin(address, login), onPicture, signal);
      return fault === 'passwordWrong' ? refused : fault;
    } catch (error) {
      return error instanceof LoginRefused ? refused : 'unreachable';
    }
  }

  private async loginOf({ host, port, username, password }: CameraConfig): Promise<CameraLogin> {
    const hasLogin = username !== '' || host.includes('{password}');
    const known = password || (hasLogin && (await this.passwords.read(accountOf({ host, port, username }))));
    return { host, port, username, password: known || '' };
  }

  /** The newest picture as it came, or the one that was searched last, with frames round its ships. */
  async picture(isFramed: boolean, chosen?: string): Promise<Buffer | null> {
    const shown = this.shown(isFramed);
    if (!shown) return null;
    if (!this.isConnected) return this.drawOn(shown, crossedOut);
    return shown === this.searched
      ? this.drawOn(shown, (size) => framesAround(this.ships, size, chosen))
      : shown.jpeg;
  }

  /** On a newer picture the frames would stand beside the ships, since the boat yaws. */
  private shown(isFramed: boolean): TimedPicture | null {
    return isFramed && !this.blind ? this.searched : (this.feed?.picture ?? null);
  }

  private async drawOn({ jpeg }: TimedPicture, draw: (size: Size) => Buffer): Promise<Buffer> {
    const input = draw(await this.sharp(jpeg).metadata());
    return this.sharp(jpeg).composite([{ input }]).jpeg({ quality: 80 }).toBuffer();
  }

  /** Picture after picture until nobody takes them any more. */
  async *pictures(isFramed: boolean): AsyncGenerator<Buffer> {
    let last: TimedPicture | null = null;
    for (;;) {
      const shown = this.shown(isFramed);
      const picture = shown !== last || !this.isConnected ? await this.picture(isFramed) : null;
      if (picture) yield picture;
      else if (!shown) return;
      last = shown;
      await this.feed?.next(AbortSignal.timeout(1000));
    }
  }

  /** The same of the eye that moves. It is read only while somebody looks. */
  async *movablePictures(): AsyncGenerator<Buffer> {
    const { config, movableEye: eye } = this;
    if (!config || !eye) return;
    const feed = new CameraFeed((onPicture, signal) =>
      this.read(config, async () => eye.address, onPicture, signal),
    );
    try {
      await feed.next(AbortSignal.timeout(PATIENCE_MS));
      while (feed.picture) {
        yield feed.picture.jpeg;
        await feed.next(AbortSignal.timeout(1000));
      }
    } finally {
      feed.close();
    }
  }

  /** False when there is nothing to turn, or no heading to turn it by. */
  async point(bearing: number, zoom: number): Promise<boolean> {
    const eye = this.movableEye;
    const { headingDeg, at } = this.pose;
    if (!this.config || !eye?.movable || headingDeg === null || Date.now() - at > FRESH_MS) return false;
    const panDeg = ((bearing - headingDeg + 540) % 360) - 180;
    await pointEye(await this.loginOf(this.config), eye.movable, { panDeg, zoom });
    return true;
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

const isDemonstration = ({ host }: CameraConfig) => host.startsWith(DEMONSTRATION);

const accountOf = ({ host, port, username }: Pick<CameraLogin, 'host' | 'port' | 'username'>) =>
  `${username}@${host}:${port}`;

function withLogin(address: string, { username, password }: CameraLogin): string {
  const named = address.replaceAll('{password}', encodeURIComponent(password));
  const url = new URL(named);
  if (named === address) {
    url.username = encodeURIComponent(username);
    url.password = encodeURIComponent(password);
  }
  return url.href.replaceAll("'", '%27');
}
