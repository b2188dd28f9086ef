import { existsSync, readdirSync } from 'node:fs';
import { delimiter, join } from 'node:path';
import { startProgram } from '../../childProgram';

/** Whether the program that reads S-57 cells is installed. */
export async function hasGdal(): Promise<boolean> {
  const { code } = await startProgram('ogr2ogr', ['--version'], { env: gdalEnvironment(), stdio: 'ignore' })
    .exited;
  return code === 0;
}

/** The installer for Windows tells no other program where GDAL is, and GDAL finds its data only when it is told. */
export function gdalEnvironment(
  env: NodeJS.ProcessEnv = process.env,
  system = process.platform,
): NodeJS.ProcessEnv {
  if (system !== 'win32') return env;
  const places = [
    env.OSGEO4W_ROOT,
    'C:\\OSGeo4W',
    'C:\\OSGeo4W64',
    join(env.LOCALAPPDATA ?? '', 'Programs/OSGeo4W'),
  ];
  const root = places.find((place) => place && existsSync(join(place, 'bin/ogr2ogr.exe')));
  if (!root) return env;
  const data = dataFolders(root).find((folder) => existsSync(join(folder, 's57objectclasses.csv')));
  return { GDAL_DATA: data, ...env, PATH: [env.PATH, join(root, 'bin')].join(delimiter) };
}

function dataFolders(root: string): string[] {
  const apps = join(root, 'apps');
  const names = existsSync(apps) ? readdirSync(apps) : [];
  return [root, ...names.map((name) => join(apps, name))].map((folder) => join(folder, 'share/gdal'));
}
