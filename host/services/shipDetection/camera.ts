import { type CameraConfig, type CameraFault, DEMONSTRATION } from '../../../common/shipDetection';
import type { ReadImages } from './cameraFeed';
import { type CameraLens, type CameraLogin, findLenses, LoginRefused, turnLens } from './onvif';
import type { Passwords } from './passwords';
import { readCamera } from './readCamera';

/** Placeholder for the password in the address of a stream. */
const PASSWORD = '{password}';

/** The sailor's camera: finds its streams and logs in to them. */
export class Camera {
  readonly config: CameraConfig;
  private readonly passwords: Passwords;
  private lenses: CameraLens[] = [];

  constructor(config: CameraConfig, passwords: Passwords) {
    this.config = config;
    this.passwords = passwords;
  }

  get isDemonstration(): boolean {
    return this.config.host.startsWith(DEMONSTRATION);
  }

  /** The camera's movable lens (PTZ); null if it has none. The first lens always looks ahead. */
  get movableLens(): CameraLens | null {
    return this.lenses.slice(1).find(({ movable }) => movable) ?? null;
  }

  /** Reads the images of the lens that looks ahead. */
  readonly readAhead: ReadImages = (onImage, signal) =>
    this.read(
      async (login) => {
        if (login.host.includes('://')) return login.host;
        this.lenses = await findLenses(login);
        return this.lenses[0]?.address ?? null;
      },
      onImage,
      signal,
    );

  readonly readMovable: ReadImages = (onImage, signal) =>
    this.read(async () => this.movableLens?.address ?? null, onImage, signal);

  private async read(
    find: (login: CameraLogin) => Promise<string | null>,
    ...[onImage, signal]: Parameters<ReadImages>
  ): Promise<CameraFault> {
    const login = await this.login();
    const loginFault = login.password ? 'passwordWrong' : 'passwordNeeded';
    try {
      const address = await find(login);
      if (!address) return 'noStream';
      const fault = await readCamera(addLogin(address, login), onImage, signal);
      return fault === 'passwordWrong' ? loginFault : fault;
    } catch (error) {
      return error instanceof LoginRefused ? loginFault : 'unreachable';
    }
  }

  /** Points the movable lens at an angle from the bow. Returns false if the camera has no movable lens. */
  async point(panDeg: number, zoom: number): Promise<boolean> {
    const movable = this.movableLens?.movable;
    if (movable) await turnLens(await this.login(), movable, { panDeg, zoom });
    return Boolean(movable);
  }

  /** Stores the password. Returns false if this computer can't store it, null if the sailor has typed none. */
  async keepPassword(): Promise<boolean | null> {
    const { password } = this.config;
    return password ? this.passwords.keep(this.account, password) : null;
  }

  private async login(): Promise<CameraLogin> {
    const { host, port, username } = this.config;
    const isNeeded = username !== '' || host.includes(PASSWORD);
    const password = this.config.password || (isNeeded && (await this.passwords.read(this.account)));
    return { host, port, username, password: password || '' };
  }

  /** The key of the stored password. It contains the camera's address, so that the password is never sent to another camera. */
  private get account(): string {
    const { host, port, username } = this.config;
    return `${username}@${host}:${port}`;
  }
}

/** Adds user and password to a stream's address, and escapes quotes for the file list of ffmpeg. */
export function addLogin(
  address: string,
  { username, password }: Pick<CameraLogin, 'username' | 'password'>,
) {
  const secret = encodeURIComponent(password);
  const url = new URL(address.replaceAll(PASSWORD, secret));
  if (!address.includes(PASSWORD)) {
    url.username = encodeURIComponent(username);
    url.password = secret;
  }
  return url.href.replaceAll("'", '%27');
}
