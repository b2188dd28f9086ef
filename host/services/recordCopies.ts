/*
 * Stores, lists, reads and deletes files for the page, with a folder for each kind and a file in
 * it for each id. `respond` checks the sender, then the path, and then chooses by method, so a
 * refused request never touches the disk.
 */
import { mkdir, readdir, rm } from 'node:fs/promises';
import { join } from 'node:path';
import { COPIES_PATH } from '../../common/recordCopies';
import { fileResponse } from '../fileResponse';
import type { Host, LocalService } from '../localService';
import { type HttpResponse, json, type LoopbackRequest, plainText } from '../loopbackServer';
import { replaceFile } from '../replaceFile';

/** Keeps copies of the page's large records, such as forecast files: on a full disk the browser can lose them all. */
export const service = ({ environment }: Host): LocalService => {
  const folder = join(environment.userDataFolder, 'copies');
  return { routes: { [COPIES_PATH]: (request) => respond(folder, request) } };
};

/** Kinds and ids are percent-encoded, and so valid file names. */
const COPY = /^([a-z]+)(?:\/([\w%~-][\w%.~-]*))?$/;

export async function respond(
  folder: string,
  { method, path, headers, body }: LoopbackRequest,
): Promise<HttpResponse> {
  if (headers['sec-fetch-site'] !== 'same-origin') return plainText(403, 'For this program only');
  // For `gribs/1`, `name` is the whole match and also the relative file path, `kind` is `gribs`
  // and `id` is `1`. An id can't begin with a dot, which rules out `..`.
  const [name, kind = '', id] = COPY.exec(path.slice(COPIES_PATH.length)) ?? [];
  if (!name) return plainText(404, 'Not found');
  if (method === 'DELETE') {
    await rm(join(folder, name), { recursive: true, force: true });
    return { status: 204 };
  }
  if (!id) {
    // A kind has no folder before its first PUT, and then lists as empty.
    const files = await readdir(join(folder, kind)).catch(() => []);
    return json(files.filter((file) => !file.endsWith('.new')).map(decodeURIComponent));
  }
  if (method !== 'PUT') return (await fileResponse(folder, name, 'no-store')) ?? plainText(404, 'Not found');
  await mkdir(join(folder, kind), { recursive: true });
  await replaceFile(join(folder, name), await body());
  return { status: 204 };
}
