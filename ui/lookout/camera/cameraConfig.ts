import * as v from 'valibot';
import { CameraConfig } from '../../../common/shipDetection';
import { storedValue } from '../../core/store/storedValue';

/** The camera's settings that the page stores. The password stays with the host. */
const Camera = v.omit(CameraConfig, ['password', 'detectionInterval']);
export type Camera = v.InferOutput<typeof Camera>;

const storedCamera = storedValue<Camera | null>('brivanta-ship-detection-config', v.nullable(Camera), null);

export const keepCamera = storedCamera.write;

/** A password in a stream's address. Some cameras use underscores there: /user=admin_password=secret_channel=1 */
const PASSWORD_FIELD = /((?:pass(?:word|wd)?|pas|pwd|psw)=)([^&;/?#]+?)(?=[&;/?#]|_[a-z]+=|$)/i;
const PLACEHOLDER = '{password}';

/** Moves user name and password from a stream's address into their own fields: the address is stored in the clear. */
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
  const [, , secretInField = PLACEHOLDER] = PASSWORD_FIELD.exec(host) ?? [];
  if (secretInField !== PLACEHOLDER) {
    host = host.replace(PASSWORD_FIELD, `$1${PLACEHOLDER}`);
    password = decoded(secretInField) || password;
  }
  return { ...typed, host, username, password };
}

export function loadCamera(): Camera | null {
  const saved = storedCamera.read();
  if (!saved) return null;
  const { password, ...camera } = withoutSecrets({ ...saved, password: '' });
  if (password) keepCamera(camera); // an earlier version didn't recognise the password in the address
  return camera;
}

/** The text without percent encoding; unchanged when it isn't valid. */
function decoded(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}
