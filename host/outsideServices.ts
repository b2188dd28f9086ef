import { readFile } from 'node:fs/promises';
import { type Services, withOverrides } from '../common/services';
import shipped from '../config/services.json';

/** The outside services of this installation: the shipped ones, with those of a file laid over them. */
export async function readServices(file: string | null): Promise<Services> {
  if (!file) return shipped;
  try {
    return withOverrides(shipped, JSON.parse(await readFile(file, 'utf8')));
  } catch (cause) {
    throw new Error(`BRIVANTA_SERVICES can't be used: ${file}: ${(cause as Error).message}`, { cause });
  }
}
