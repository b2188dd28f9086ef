import type { Text } from '../../core/i18n/texts';
import { saveFile } from '../../core/kit/saveFile';
import { gpxRouteFile, routeFileName } from '../gpx/gpxFile';
import { kmlRouteFile } from './kmlFile';
import {
  bgSimradGpx,
  garminGpx,
  navionicsGpx,
  type PlotterGpx,
  type RouteToExport,
  raymarineGpx,
  routeFileSlug,
} from './plotterGpx';
import { routeStats } from './texts';

/** Saves a file. Returns false if the sailor cancels. */
type RouteExport = (route: RouteToExport) => Promise<boolean>;

const GPX = 'application/gpx+xml';

export const exportRouteGpx: RouteExport = ({ name, waypoints, passage }) =>
  saveFile(routeFileName(name, 'gpx'), GPX, gpxRouteFile(name, waypoints, new Date(), passage));

export const exportRouteKml: RouteExport = ({ name, waypoints }) =>
  saveFile(
    routeFileName(name, 'kml'),
    'application/vnd.google-earth.kml+xml',
    kmlRouteFile(name, waypoints, new Date()),
  );

const forPlotter =
  (id: string, write: PlotterGpx): RouteExport =>
  (route) =>
    saveFile(`${routeFileSlug(route.name)}-${id}.gpx`, GPX, write(route, new Date()));

/** The exports for the common brands of plotters. */
export const CHARTPLOTTER_EXPORTS: readonly { id: string; label: Text; desc: Text; export: RouteExport }[] = [
  {
    id: 'raymarine',
    label: routeStats.exportRaymarine,
    desc: routeStats.exportRaymarineDesc,
    export: forPlotter('raymarine', raymarineGpx),
  },
  {
    id: 'garmin',
    label: routeStats.exportGarmin,
    desc: routeStats.exportGarminDesc,
    export: forPlotter('garmin', garminGpx),
  },
  {
    id: 'bg-simrad',
    label: routeStats.exportBgSimrad,
    desc: routeStats.exportBgSimradDesc,
    export: forPlotter('bg-simrad', bgSimradGpx),
  },
  {
    id: 'navionics',
    label: routeStats.exportNavionics,
    desc: routeStats.exportNavionicsDesc,
    export: forPlotter('navionics', navionicsGpx),
  },
];
