import { startProgram } from '../../childProgram';

/** Whether the program that reads S-57 cells is installed. */
export async function hasGdal(): Promise<boolean> {
  const { code } = await startProgram('ogr2ogr', ['--version'], { stdio: 'ignore' }).exited;
  return code === 0;
}
