import { DAY_MS, utcDate } from '../../../common/utcTime';
import { heatwaveFile } from '../../../host/services/climate/heatwaveFileForTests';
import { isLand } from '../coast';
import type { StandIn } from '../standin';

// Stand-ins for the offices that publish climate indices, marine heatwaves and seasonal forecasts.

const SEASONS = 'JFMAMJJASONDJF';

/** NOAA's tables of climate indices. The newest line is last month's. */
export const climateIndices: StandIn = {
  answer({ path }) {
    const now = new Date();
    const months = Array.from(
      { length: 6 },
      (_, i) => new Date(Date.UTC(now.getFullYear(), now.getMonth() - 6 + i, 1)),
    );
    if (path.endsWith('RONI.ascii.txt')) {
      // The index for El Niño, by season of three months. A season has the year of its middle month, and is published when its last
      // month has passed.
      const lines = months.slice(0, -1).map((middle, i) => {
        const first = (middle.getUTCMonth() + 11) % 12;
        return ` ${SEASONS.slice(first, first + 3)} ${middle.getUTCFullYear()}  ${(0.6 + i / 5).toFixed(2)}`;
      });
      return { type: 'text/plain', body: ['SEAS  YR   ANOM', ...lines, ''].join('\n') };
    }
    const lines = months.map(
      (month, i) => `${month.getUTCFullYear()}   ${month.getUTCMonth() + 1}  ${(0.4 - i / 5).toFixed(4)}`,
    );
    return { type: 'text/plain', body: `${lines.join('\n')}\n` };
  },
};

async function* heatwaveFileContent() {
  yield await heatwaveFile(isLand);
}

/** Only one daily file: that of two days ago. */
export const marineHeatwaves: StandIn = {
  answer({ path }) {
    const day = utcDate(Date.now() - 2 * DAY_MS).replaceAll('-', '');
    if (!path.includes(`_${day}.nc`)) return { status: 404, body: '' };
    return { type: 'application/x-netcdf', body: heatwaveFileContent() };
  },
};

const MONTHS = 7;

/** Monthly anomalies in patches of some thousand miles. On land the sea temperature is null. */
export const openMeteoSeasonal: StandIn = {
  hasLimits: true,
  answer({ query }) {
    const numbers = (name: string) => (query.get(name) ?? '').split(',').map(Number);
    const longitudes = numbers('longitude');
    const now = new Date();
    const time = Array.from({ length: MONTHS }, (_, i) =>
      utcDate(Date.UTC(now.getUTCFullYear(), now.getUTCMonth() + i, 1)),
    );
    const points = numbers('latitude').map((latitude, i) => {
      const longitude = longitudes[i] ?? 0;
      const anomalies = (highest: number) =>
        time.map((_, month) =>
          Number((highest * Math.sin((longitude + 20 * month) / 25) * Math.cos(latitude / 18)).toFixed(2)),
        );
      return {
        latitude,
        longitude,
        monthly_units: { time: 'iso8601', wind_speed_10m_anomaly: 'kn' },
        monthly: {
          time,
          wind_speed_10m_anomaly: anomalies(5),
          sea_surface_temperature_anomaly: isLand(latitude, longitude) ? time.map(() => null) : anomalies(2),
          pressure_msl_anomaly: anomalies(4),
        },
      };
    });
    return { body: points.length === 1 ? (points[0] ?? {}) : points };
  },
};
