import { createTidePredictor } from '@neaps/tide-predictor';
import * as v from 'valibot';
import { GridRequest, PredictionRequest } from '../../../common/tideService';
import { type HttpResponse, json, type LoopbackRequest, startLoopbackServer } from '../../loopbackServer';
import { heightGrid, predictHeights } from './tideHeights';

// The tide service. It is a program of its own, because a large grid keeps a processor busy for most of a second.

/** Maximum number of heights in a response. No view or chart of the page needs so many. */
const MAX_HEIGHTS = 60_000;
/**
 * Longer steps are counted as this long, so that `MAX_HEIGHTS` also limits the period. A long period is costly even with few
 * heights: for some gauges the predictor first computes all high and low waters in it.
 */
const MAX_STEP_MINUTES = 10;

const badRequest = (error: string): HttpResponse => json({ error }, 400);

/** Makes a route handler that validates the request, and refuses one for too many heights. */
function validated<T>(
  schema: v.GenericSchema<unknown, T>,
  heightsIn: (request: T) => number,
  handle: (request: T) => object,
) {
  return async ({ body }: LoopbackRequest): Promise<HttpResponse> => {
    const text = String(await body());
    const request = v.safeParse(v.pipe(v.string(), v.parseJson(), schema), text);
    if (!request.success) return badRequest(v.summarize(request.issues));
    const heights = heightsIn(request.output);
    return heights > 0 && heights <= MAX_HEIGHTS
      ? json(handle(request.output))
      : badRequest('The period or area is invalid or too large');
  };
}

const components = new Set(Object.values(createTidePredictor.constituents)).size;

const port = Number(process.argv[process.argv.indexOf('--port') + 1]);
// Any origin may read the tides, because the page can also come from a web server.
await startLoopbackServer(
  port,
  {
    '/health': () => json({ status: 'ok', components }),
    '/predict': validated(
      PredictionRequest,
      ({ time_start, time_end, step_minutes }) =>
        (Date.parse(time_end) - Date.parse(time_start)) /
          (Math.min(step_minutes, MAX_STEP_MINUTES) * 60_000) +
        1,
      predictHeights,
    ),
    '/grid': validated(
      GridRequest,
      ({ bounds: { south, north, west, east }, resolution }) =>
        ((north - south) / resolution + 1) * ((east - west) / resolution + 1),
      heightGrid,
    ),
  },
  { origin: '*', methods: 'GET, POST, OPTIONS', requestHeaders: 'Content-Type' },
);
