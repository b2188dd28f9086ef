import { expect, test } from 'vitest';
import { HOUR_MS } from '../../../common/utcTime';
import { textsIn } from '../../core/i18n/texts';
import type { RoutedRoute } from '../isochroneResult';
import { judgingForTests } from '../passage/judgingForTests';
import { reasonsAgainst } from '../reasonsAgainst';
import { judgedDeparture, rejudged } from './judgedDeparture';
import { reasonText } from './reasonText';

const now = Date.UTC(2026, 5, 12);
const harbour = { lat: 43.1, lng: 5.9 };
const fair = { points: [harbour, harbour], totalTimeHours: 40, safetyScore: 90, maxWind: 18, maxWave: 1 };

test.each([
  { measured: '45 kts', windKn: 45, judged: 'WAIT galeMeasured' },
  { measured: '35 kts', windKn: 35, judged: 'CAUTION galeMeasured' },
  { measured: '45 kts, and a departure in six hours', windKn: 45, hours: 6, judged: 'WAIT galeMeasured' },
  {
    measured: '45 kts, after a restart',
    windKn: 45,
    way: { points: [], restOfWay: [harbour] },
    judged: 'WAIT galeMeasured',
  },
  { measured: '45 kts, and a departure tomorrow', windKn: 45, hours: 24, judged: 'GO' },
  { measured: '45 kts at another coast', windKn: 45, lng: 9, judged: 'GO' },
  { measured: '45 kts, but no position', windKn: 45, lng: undefined, judged: 'WAIT galeMeasured' },
  { measured: '25 kts', windKn: 25, judged: 'GO' },
  { measured: '25 kts, above a "Never" limit', windKn: 25, neverKn: 22, judged: 'WAIT galeMeasured' },
  { measured: '45 kts, in a gale that was forecast', windKn: 45, maxWind: 50, judged: 'WAIT rough' },
  { measured: 'a fall of 5 hPa', fallHpa: 5, judged: 'GO' },
  { measured: 'a fall of 6 hPa', fallHpa: 6, judged: 'CAUTION fallMeasured' },
  { measured: 'a fall, and the forecast ends', fallHpa: 6, isPartial: true, judged: 'CAUTION fallMeasured' },
])('the boat measures $measured: $judged', (row) => {
  const { windKn = 0, fallHpa = 0, hours = 0, neverKn = 35, maxWind = 18, isPartial, way } = row;
  const judging = judgingForTests(now, {
    measured: { lat: 43.1, lng: 5.9, ...row, windKn, fallHpa },
    never: { maxWindKts: neverKn, maxGustKts: 45, maxWaveM: 4 },
  });
  const optimizedRoute = { ...fair, maxWind, ...way } as unknown as RoutedRoute;
  const outcome = { optimizedRoute, isPartialRoute: isPartial, weatherTruncated: isPartial };
  const { verdict, reason } = judgedDeparture(outcome, now + hours * HOUR_MS, judging);
  expect([verdict, reason].filter(Boolean).join(' ')).toBe(row.judged);
});

test('a falling barometer is told beside the gale of a departure that was judged before', () => {
  const optimizedRoute = { ...fair, maxWind: 32 } as unknown as RoutedRoute;
  const stored = judgedDeparture({ optimizedRoute }, now, judgingForTests(now));
  expect(reasonsAgainst(stored)).toEqual(['rough']);
  const measured = { ...harbour, windKn: 10, fallHpa: 7 };
  const again = rejudged(stored, judgingForTests(now, { measured }));
  expect(reasonsAgainst(again)).toEqual(['rough', 'fallMeasured']);
  expect(reasonText(again, textsIn('en'))).toMatch(/32 kts.* · .*barometer/i);
});
