import type { StandIn } from '../standin';

/** Time from high to low water. */
const HALF_TIDE_S = 22_357;

/**
 * The tide service WorldTides, with a regular tide between 1 and 6 metres above chart datum. Errors come with status 200, as in
 * the real service.
 */
export const worldTides: StandIn = {
  answer({ query }) {
    if (!query.get('key')) return { body: { status: 400, error: 'Invalid API key' } };
    const lng = Number(query.get('lon'));
    const now = Date.now() / 1000;
    const first = Math.ceil(now / HALF_TIDE_S);
    const count = Math.floor((Number(query.get('days') ?? 7) * 86_400) / HALF_TIDE_S);
    const extremes = Array.from({ length: count }, (_, i) => {
      const dt = Math.round((first + i) * HALF_TIDE_S - lng * 120); // later farther west
      const high = (first + i) % 2 === 0;
      return {
        dt,
        date: new Date(dt * 1000).toISOString().replace(':00.000Z', '+0000'),
        height: high ? 5.614 : 1.222,
        type: high ? 'High' : 'Low',
      };
    });
    const datum = query.get('datum') ?? 'MSL';
    return {
      body: {
        status: 200,
        callCount: 1,
        copyright: '© WorldTides',
        station: null,
        requestDatum: datum,
        responseDatum: datum,
        extremes,
      },
    };
  },
};
