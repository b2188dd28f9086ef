import type { StandIn } from '../standin';

/**
 * Fictitious stations for tidal currents. Those of type H have a full curve (here at two depths), S only slacks and maxima, W no
 * predictions.
 */
const STATIONS = [
  { id: 'STA0001', name: 'Stand-in Narrows', lat: 40.1, lng: -73.9, currbin: 7, type: 'H', depth: 42 },
  { id: 'STA0001', name: 'Stand-in Narrows', lat: 40.1, lng: -73.9, currbin: 2, type: 'H', depth: 12 },
  { id: 'STA0002', name: 'Stand-in Inlet', lat: 40.3, lng: -74, currbin: 1, type: 'S', depth: null },
  { id: 'STA0003', name: 'Stand-in Sound', lat: 40.2, lng: -73.8, currbin: 1, type: 'W', depth: null },
];

const MINUTE_MS = 60_000;
/** Time from slack water to the strongest current. */
const QUARTER_MS = 186.3 * MINUTE_MS;

const clock = (ms: number) => new Date(ms).toISOString().slice(0, 16).replace('T', ' ');

/** Predicts a sinusoidal current of up to three knots: flood to the north-east, ebb to the south-west. */
export const noaaTides: StandIn = {
  answer({ path, query }) {
    if (path.endsWith('/stations.json')) return { body: { count: STATIONS.length, stations: STATIONS } };
    const station = STATIONS.find(({ id }) => id === query.get('station'));
    if (!station || station.type === 'W')
      return { body: { error: { message: 'No Predictions data was found.' } } };
    const [, y, m, d, time = '00:00'] =
      /^(\d{4})(\d\d)(\d\d)(?: (\d\d:\d\d))?$/.exec(query.get('begin_date') ?? '') ?? [];
    const from = Date.parse(`${y}-${m}-${d}T${time}Z`);
    const to = from + Number(query.get('range') ?? 24) * 60 * MINUTE_MS;
    const onlyTurns = query.get('interval') === 'MAX_SLACK';
    if (station.type === 'S' && !onlyTurns)
      return { body: { error: { message: 'Use interval=MAX_SLACK for this station.' } } };
    const step = onlyTurns ? QUARTER_MS : Number(query.get('interval') ?? 6) * MINUTE_MS;
    const first = onlyTurns ? Math.ceil(from / step) * step : from;
    const cp = Array.from({ length: Math.ceil((to - first) / step) }, (_, i) => {
      const timeMs = first + i * step;
      const rate = 3 * Math.sin((Math.PI / 2) * (timeMs / QUARTER_MS));
      const Velocity_Major = Math.round(rate * 100) / 100;
      const Speed = Math.abs(Velocity_Major);
      const row = { Time: clock(timeMs), Bin: query.get('bin') ?? '1' };
      if (!onlyTurns) return { ...row, Speed, Direction: rate >= 0 ? 45 : 225 };
      const Type = Speed < 0.1 ? 'slack' : rate > 0 ? 'flood' : 'ebb';
      return { ...row, Type, Velocity_Major, meanFloodDir: 45, meanEbbDir: 225 };
    });
    return { body: { current_predictions: { units: 'knots, feet', cp } } };
  },
};
