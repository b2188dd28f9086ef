import type { ServiceId } from '../../../common/services';
import { readSetting, type SettingStorageKey } from '../settings/settings';
import { clearServiceError, reportServiceError } from './serviceStatus';
import { service } from './services';

interface KeyedService {
  id: ServiceId;
  label: string;
  setting: SettingStorageKey;
  /** What follows the service's address, with the sailor's key in it. */
  request: (key: string) => string;
}

/**
 * The JSON answer of a service that wants the sailor's own key; null without a key, and when it fails. The
 * key stands in the address, so no message repeats that.
 */
export async function askWithKey({ id, label, setting, request }: KeyedService): Promise<unknown> {
  const key = readSetting(setting, '').trim();
  const { url } = service(id);
  if (!key || !url) return null;
  const answer = await fetch(url + request(encodeURIComponent(key))).catch(() => null);
  const found: unknown = answer?.ok ? await answer.json().catch(() => null) : null;
  if (found !== null) clearServiceError(id);
  else reportServiceError(id, label, answer ? `HTTP ${answer.status}` : 'Connection failed');
  return found;
}
