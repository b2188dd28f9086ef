import * as v from 'valibot';
import { CameraConfig } from '../../../common/shipDetection';
import { storedValue } from '../../core/store/storedValue';

/** What the sailor has set up, without the password: that lies in the system's store of secrets. */
const Camera = v.omit(CameraConfig, ['password', 'detectionInterval']);
export type Camera = v.InferOutput<typeof Camera>;

const stored = storedValue<Camera | null>('brivanta-ship-detection-config', v.nullable(Camera), null);

export const keepCamera = stored.write;

/** Some cameras part the words of their address with underscores: /user=admin_password=secret_channel=1 */
const ASKED_IN_PATH = /((?:pass(?:word|wd)?|pas|pwd|psw)=)([^&;/?#]+?)(?=[&;/?#]|_[a-z]+=|$)/i;
const KEPT = '{password}';

/** Takes user and password out of a stream's address: it is kept where anybody can read it. */
export function withoutSecrets<T extends Pick<CameraConfig, 'host' | 'username' | 'password'>>(typed: T): T {
  let { host, username, password } = typed;
  host = host.trim();
  const [, scheme, login, rest] = /^(\w+:\/\/)([^/?#]*)@(.*)$/.exec(host) ?? [];
  if (scheme && login) {
    const [user = '', ...secret] = login.split(':');
    host = scheme + rest;
    username = decoded(user) || username;
    password = decoded(secret.join(':')) || password;
  }
  const [, , asked = KEPT] = ASKED_IN_PATH.exec(host) ?? [];
  if (asked !== KEPT) {
    host = host.replace(ASKED_IN_PATH, `$1${KEPT}`);
    password = decoded(asked) || password;
  }
  return { ...typed, host, username, password };
}

export function loadCamera(): Camera | null {
  const kept = stored.read();
  if (!kept) return null;
  const { password, ...camera } = withoutSecrets({ ...kept, password: '' });
  if (password) keepCamera(camera); // kept by an earlier version, which knew fewer of these addresses
  return camera;
}

function decoded(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}
