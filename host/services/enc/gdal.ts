import { existsSync, readdirSync } from 'node:fs';
import { delimiter, join } from 'node:path';
import { startProgram } from '../../childProgram';

/** Whether GDAL is installed, the library whose program `ogr2ogr` reads S-57 cells. */
export async function hasGdal(): Promise<boolean> {
  const { code } = await startProgram('ogr2ogr', ['--version'], { env: gdalEnvironment(), stdio: 'ignore' })
    .exited;
  return code === 0;
}

/**
 * The environment for GDAL's programs. On Windows it adds the folders of GDAL and its data, because the installer there doesn't
 * set these variables.
 */
export function gdalEnvironment(
  env: NodeJS.ProcessEnv = process.env,
  system = process.platform,
): NodeJS.ProcessEnv {
  if (system !== 'win32') return env;
  const installFolders = [
    env.OSGEO4W_ROOT,
    'C:\\OSGeo4W',
    'C:\\OSGeo4W64',
    join(env.LOCALAPPDATA ?? '', 'Programs/OSGeo4W'),
  ];
  const root = installFolders.find((folder) => folder && existsSync(join(folder, 'bin/ogr2ogr.exe')));
  if (!root) return env;
  const data = dataFolders(root).find((folder) => existsSync(join(folder, 's57objectclasses.csv')));
  return { GDAL_DATA: data, ...env, PATH: [env.PATH, join(root, 'bin')].join(delimiter) };
}

function dataFolders(root: string): string[] {
  const apps = join(root, 'apps');
  const names = existsSync(apps) ? readdirSync(apps) : [];
  return [root, ...names.map((name) => join(apps, name))].map((folder) => join(folder, 'share/gdal'));
}
