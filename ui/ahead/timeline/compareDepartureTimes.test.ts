import { expect, test } from 'vitest';
import { biscayPassage, RUN } from '../../routing/passage/biscayForTests';
import { judgingForTests } from '../../routing/passage/judgingForTests';
import { forecastsAlong } from '../../weather/at/forecastForTests';
import { compareDepartureTimes } from './compareDepartureTimes';

test('gusts count in the worst hours and the score of a departure', async () => {
  const way = [48, 47.5].map((lat) => ({ lat, lng: -7 }));
  const scoreWith = async (gustKn: number) => {
    const points = forecastsAlong(way, RUN, (hour) => ({
      windKn: 8,
      gustKn: hour === 5 ? gustKn : 10,
      wavesM: 0.5,
    }));
    const onHand = { file: null, areas: [], points };
    const passageInput = biscayPassage(null, { legs: [way], departureMs: RUN, onHand });
    const times = await compareDepartureTimes(passageInput, judgingForTests(RUN));
    return times.find(({ departureTime }) => departureTime.getTime() === RUN);
  };
  expect(await scoreWith(10)).toMatchObject({ verdict: 'GO', weatherScore: 85 });
  const gusty = await scoreWith(48);
  expect(gusty).toMatchObject({ verdict: 'WAIT', worst: [{ weather: { wind: { value: { gust: 48 } } } }] });
  expect(gusty?.weatherScore).toBe(49); // (100 - 2.5 × 48 / 1.3 + 90) / 2
});
