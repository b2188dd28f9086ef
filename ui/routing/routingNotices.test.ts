/*
 * Checks which message `whyNoStart` picks and which wind it quotes, by rendering the returned text
 * and values in English.
 */
import { expect, test } from 'vitest';
import { textsIn } from '../core/i18n/texts';
import type { RoutedRoute } from './isochroneResult';
import type { PassageWeather } from './passageWeather';
import { START, type WindAt, weatherOf } from './router/passagesForTests';
import { whyNoStart } from './routingNotices';

const limits = { maxWindKts: 25, maxWaveM: 4, maxGustKts: 45 };

test.each([
  { first: 26, message: 'At the departure the weather is beyond your limits: 26 kts of wind, -- m of sea' },
  { first: 20, message: 'Within 6 h of the departure the weather is beyond your limits: 34 kts' },
])(
  'in $first kn of wind that increases to 34 kn, the notice names the first wind above the limit of 25 kn',
  ({ first, message }) => {
    // With 26 kn the departure itself exceeds 25 kn, so hour 0 is reported. With 20 kn, hours 0 to
    // 5 pass and hour 6 is the first hit, with 34 kn.
    const wind: WindAt = (_lat, _lng, hours) => ({ speed: hours < 6 ? first : 34, direction: 0 });
    const grid = weatherOf(wind, 72);
    const route = { points: [{ lat: 45, lng: -10, time: START }], maxWind: 34 } as RoutedRoute;
    const text = textsIn('en')(...whyNoStart({ grid } as PassageWeather, route, limits));
    expect(text).toContain(message);
  },
);
