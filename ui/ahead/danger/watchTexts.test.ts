import { expect, test } from 'vitest';
import { textsIn } from '../../core/i18n/texts';
import { beyondLimit } from '../../weather/assessmentTexts';
import { predictive } from '../watch/predictiveTexts';
import type { RouteForecastAlert } from './routeDanger';
import { newsLines } from './watchTexts';

const alert = (severity: RouteForecastAlert['severity'], isMetByBoat: boolean, value: number) => ({
  severity,
  isMetByBoat,
  strain: value,
  lat: 46,
  lng: -7,
  timeMs: Date.UTC(2026, 11, 25, 6),
  day: '2026-12-25',
  waypointIndex: 0,
  waypointName: 'Ushant',
  alertMetByBoat: null,
  reasons: [{ text: beyondLimit.gustKn, values: { value } }],
  forecast: {
    windSpeed: null,
    windDir: null,
    windGust: value,
    pressure: null,
    waveHeight: null,
    waveDir: null,
    swellHeight: null,
  },
});

test('dangers that the boat meets come first, then other dangers, gaps in the forecast and warnings', () => {
  const lines = newsLines(
    {
      alerts: [alert('warning', true, 28), alert('danger', false, 60), alert('danger', true, 45)],
      predictiveAlerts: [
        {
          type: 'pressure_anomaly',
          severity: 'danger',
          lat: 46,
          lng: -7,
          timeMs: 0,
          message: predictive.pressureFall,
          values: { fall: 9, pressure: 988 },
        },
      ],
      changes: [],
      unknown: [{ waypointIndex: 0, days: ['2026-12-26'], missingParts: ['sea'] }],
      isTooEarly: false,
    },
    textsIn('en'),
  );
  expect(lines.map(({ short }) => short)).toEqual([
    'Fri 25 Dec 06:00 UTC: Gusts 45 kts',
    'Fri 25 Dec 06:00 UTC: Gusts 60 kts',
    'Thu 1 Jan 00:00 UTC: Pressure falls by 9 hPa within 6 h, to 988 hPa',
    'Weather watch: forecast incomplete or old',
    'Fri 25 Dec 06:00 UTC: Gusts 28 kts',
  ]);
});
