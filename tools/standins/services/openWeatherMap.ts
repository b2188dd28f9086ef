import { RAD } from '../../../common/angles';
import type { StandIn } from '../standin';

/** Only the UV index, computed from the sun's height at an equinox: 10 when it is overhead. */
export const openWeatherMap: StandIn = {
  answer({ path, query }) {
    if (path !== '/data/3.0/onecall' || !query.get('appid')) {
      return { status: 401, body: { cod: 401, message: 'Invalid API key.' } };
    }
    const [lat, lng] = [Number(query.get('lat')), Number(query.get('lon'))];
    const hourAngle = ((Date.now() / 3_600_000) % 24) * 15 - 180 + lng;
    const height = Math.cos(lat * RAD) * Math.cos(hourAngle * RAD);
    const dt = Math.floor(Date.now() / 1000);
    return {
      body: {
        lat,
        lon: lng,
        timezone: 'Etc/UTC',
        timezone_offset: 0,
        current: { dt, uvi: Math.max(0, 10 * height) },
      },
    };
  },
};
