import { readFile } from 'node:fs/promises';
import { type Services, withOverrides } from '../common/services';
import shipped from '../config/services.json';

/** Reads the outside services: the shipped ones, overridden by the entries of the given file. */
export async function readServices(file: string | null): Promise<Services> {
  if (!file) return shipped;
  try {
    return withOverrides(shipped, JSON.parse(await readFile(file, 'utf8')));
  } catch (cause) {
    throw new Error(`BRIVANTA_SERVICES can't be used: ${file}: ${(cause as Error).message}`, { cause });
  }
}
