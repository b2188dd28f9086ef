import { showWay } from '../../core/session/useFlyTo';
import { reportProblem } from '../../core/store/problems';
import { withSharedPassage } from '../routes/sharedPassage';
import { gpx } from '../routes/texts';
import { useUserRoutes } from '../routes/useUserRoutes';
import { readGpxFile } from './readGpxClient';

/** Adds the routes of a GPX file to the sailor's, and makes the first of them the active one. */
export async function importGpxFile(file: File): Promise<void> {
  const routes = await readGpxFile(file).catch(() => []);
  if (routes.length === 0) {
    reportProblem({ id: 'gpx', text: gpx.nothingFound, values: { file: file.name } });
  }
  const leftOut = routes.reduce((sum, route) => sum + route.leftOut, 0);
  if (leftOut > 0) {
    reportProblem({ id: 'gpx', text: gpx.pointsLeftOut, values: { file: file.name, count: leftOut } });
  }
  useUserRoutes.getState().importRoutes(routes.map(withSharedPassage));
  showWay(routes.flatMap(({ waypoints }) => waypoints));
}
