import { createTidePredictor } from '@neaps/tide-predictor';
import * as v from 'valibot';
import { GridRequest, PredictionRequest } from '../../../common/tideService';
import { type Answer, json, type LoopbackRequest, startLoopbackServer } from '../../loopbackServer';
import { heightGrid, predictHeights } from './tideHeights';

/** A program of its own, because a large grid keeps one processor busy for most of a second. */

/** More than any view or chart of a harbour asks for. */
const MOST_HEIGHTS = 60_000;
/** What lies between two heights is worked out too. */
const LONGEST_STEP_MINUTES = 10;

const refused = (error: string): Answer => json({ error }, 400);

/** Route handler: validates the question, and refuses one that is too large. */
function answering<T>(
  schema: v.GenericSchema<unknown, T>,
  heightsIn: (request: T) => number,
  answer: (request: T) => object,
) {
  return async ({ body }: LoopbackRequest): Promise<Answer> => {
    const text = String(await body());
    const request = v.safeParse(v.pipe(v.string(), v.parseJson(), schema), text);
    if (!request.success) return refused(v.summarize(request.issues));
    const heights = heightsIn(request.output);
    return heights > 0 && heights <= MOST_HEIGHTS ? json(answer(request.output)) : refused('Ask for less');
  };
}

const components = new Set(Object.values(createTidePredictor.constituents)).size;

const port = Number(process.argv[process.argv.indexOf('--port') + 1]);
// Tides are no secret: the same page may also come from a web server.
await startLoopbackServer(
  port,
  {
    '/health': () => json({ status: 'ok', components }),
    '/predict': answering(
      PredictionRequest,
      ({ time_start, time_end, step_minutes }) =>
        (Date.parse(time_end) - Date.parse(time_start)) /
          (Math.min(step_minutes, LONGEST_STEP_MINUTES) * 60_000) +
        1,
      predictHeights,
    ),
    '/grid': answering(
      GridRequest,
      ({ bounds: { south, north, west, east }, resolution }) =>
        ((north - south) / resolution + 1) * ((east - west) / resolution + 1),
      heightGrid,
    ),
  },
  { origin: '*', methods: 'GET, POST, OPTIONS', requestHeaders: 'Content-Type' },
);
