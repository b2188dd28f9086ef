import * as v from 'valibot';
import { desktopBridge } from '../core/net/desktopBridge';
import { readInstalledFile } from '../core/net/installedFile';

const parsed = (text: string | null): unknown => {
  try {
    return text === null ? null : JSON.parse(text);
  } catch {
    return null;
  }
};

/**
 * A climate file that was published for this installation, such as "mhw/current.json"; null when there is none that can
 * be read. The host is asked anew each time, so a server that starts late is found.
 */
export async function fetchClimateJson<T>(
  path: string,
  schema: v.GenericSchema<unknown, T>,
): Promise<T | null> {
  const host = desktopBridge()?.climateData;
  const json = host ? parsed(await host.readJson(path).catch(() => null)) : await readInstalledFile(path);
  if (json === null) return null;
  const checked = v.safeParse(schema, json, { abortEarly: true });
  if (!checked.success) console.warn(path, v.summarize(checked.issues));
  return checked.success ? checked.output : null;
}
