import { type CameraConfig, type CameraFault, DEMONSTRATION } from '../../../common/shipDetection';
import type { ReadPictures } from './cameraFeed';
import { type CameraEye, type CameraLogin, findEyes, LoginRefused, pointEye } from './onvif';
import type { Passwords } from './passwords';
import { readCamera } from './readCamera';

/** Stands in a stream's address for the password. */
const PASSWORD = '{password}';

/** The sailor's camera: where its pictures are, and who may see them. */
export class Camera {
  readonly config: CameraConfig;
  private readonly passwords: Passwords;
  private eyes: CameraEye[] = [];

  constructor(config: CameraConfig, passwords: Passwords) {
    this.config = config;
    this.passwords = passwords;
  }

  get isDemonstration(): boolean {
    return this.config.host.startsWith(DEMONSTRATION);
  }

  /** A second eye that turns on command. The one that looks ahead never turns away. */
  get movableEye(): CameraEye | null {
    return this.eyes.slice(1).find(({ movable }) => movable) ?? null;
  }

  /** Reads the eye that looks ahead. */
  readonly readAhead: ReadPictures = (onPicture, signal) =>
    this.read(
      async (login) => {
        if (login.host.includes('://')) return login.host;
        this.eyes = await findEyes(login);
        return this.eyes[0]?.address ?? null;
      },
      onPicture,
      signal,
    );

  readonly readMovable: ReadPictures = (onPicture, signal) =>
    this.read(async () => this.movableEye?.address ?? null, onPicture, signal);

  private async read(
    find: (login: CameraLogin) => Promise<string | null>,
    ...[onPicture, signal]: Parameters<ReadPictures>
  ): Promise<CameraFault> {
    const login = await this.login();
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

  /** False when there is no second eye to turn. */
  async point(panDeg: number, zoom: number): Promise<boolean> {
    const movable = this.movableEye?.movable;
    if (movable) await pointEye(await this.login(), movable, { panDeg, zoom });
    return Boolean(movable);
  }

  /** Null when the sailor has typed none. */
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

  /** A password is given to the camera for which it was typed, and to no other. */
  private get account(): string {
    const { host, port, username } = this.config;
    return `${username}@${host}:${port}`;
  }
}

/** Without quotes, for the list that ffmpeg reads. */
export function withLogin(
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
