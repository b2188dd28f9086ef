import * as v from 'valibot';
import { desktopBridge } from '../core/net/desktopBridge';
import { readInstalledFile } from '../core/net/installedFile';

/**
 * Reads a file from the host's local server, or else through the desktop bridge, which is slow for files of megabytes. Null
 * when there is no such file. The server's address isn't cached, because the server can start after the page.
 */
async function readFromHost(path: string): Promise<unknown> {
  const host = desktopBridge()?.climateData;
  const endpoint = await host?.getEndpoint().catch(() => null);
  const response = endpoint
    ? await fetch(`${endpoint}/${path}`, { cache: 'no-cache' }).catch(() => null)
    : null;
  if (response?.status === 404) return null;
  try {
    return response?.ok ? await response.json() : JSON.parse((await host?.readJson(path)) ?? 'null');
  } catch {
    return null;
  }
}

/** Reads a climate file of this installation, such as "mhw/current.json"; null when it is missing or damaged. */
export async function fetchClimateJson<T>(
  path: string,
  schema: v.GenericSchema<unknown, T>,
): Promise<T | null> {
  const json = await (desktopBridge() ? readFromHost(path) : readInstalledFile(path));
  if (json === null) return null;
  const checked = v.safeParse(schema, json, { abortEarly: true });
  if (!checked.success) console.warn(path, v.summarize(checked.issues));
  return checked.success ? checked.output : null;
}
