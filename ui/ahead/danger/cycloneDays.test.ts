import { expect, test } from 'vitest';
import { DAY_MS, HOUR_MS } from '../../../common/utcTime';
import { RUN } from '../../routing/passage/biscayForTests';
import { cycloneAt } from '../../routing/passage/judgingForTests';
import { cycloneDayFrom } from './cycloneDays';

test('on the day on which the forecast of a cyclone ends, a place within its reach isn’t clear', () => {
  const midnight = (Math.floor(RUN / DAY_MS) + 2) * DAY_MS;
  const advisories = cycloneAt({ lat: 20, lng: -60 }, (midnight - RUN) / HOUR_MS + 1);
  const [near, far] = [7, 40].map((degrees) => [{ lat: 20, lng: -60 + degrees }]);
  expect(cycloneDayFrom(midnight, near ?? [], advisories, RUN)?.risk.reason).toBe('cycloneLater');
  expect(cycloneDayFrom(midnight, far ?? [], advisories, RUN)).toBeNull();
});
