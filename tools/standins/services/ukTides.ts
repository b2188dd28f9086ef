import { HOUR_MS } from '../../../common/utcTime';
import type { StandIn } from '../standin';

/** A single station off the Needles, in the format of the service's older version. */
export const ukTides: StandIn = {
  answer({ path, query }) {
    if (path.endsWith('/Streams')) {
      const properties = { Id: 'SN001', Name: 'Stand-in Race' };
      return { body: { features: [{ properties, geometry: { coordinates: [-1.6, 50.65] } }] } };
    }
    const from = Date.parse(query.get('dateTime') ?? '');
    const rates = Array.from({ length: Number(query.get('duration') ?? 24) }, (_, hour) => {
      // The stream turns with the tide, which takes 12.42 hours from one high water to the next.
      const flow = 1.5 * Math.sin(((from / HOUR_MS + hour) / 12.42) * 2 * Math.PI);
      const DateTime = new Date(from + hour * HOUR_MS).toISOString().slice(0, 19);
      return { DateTime, Speed: Math.abs(flow), Bearing: flow >= 0 ? 60 : 240 };
    });
    return { body: rates };
  },
};
