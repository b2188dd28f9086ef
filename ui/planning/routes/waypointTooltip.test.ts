import { expect, test } from 'vitest';
import { textsIn } from '../../core/i18n/texts';
import type { SafeLeg } from '../passage/useSafeLegs';
import type { UserRoute } from './userRoute';
import { waypointTooltip } from './waypointTooltip';

const falmouth = { id: 'wp-1', lat: 50.15, lng: -5.05 };
const horta = { id: 'wp-2', lat: 38.53, lng: -28.63 };
const route = { name: 'Azores', color: '#34d399', waypoints: [falmouth, horta] } as unknown as UserRoute;
const legRoundLizard = { points: [falmouth, { lat: 49.9, lng: -5.05 }, horta] } as unknown as SafeLeg;

test.each([
  {
    leg: 'a straight line on the chart, not the great circle, which begins at 244°',
    safeLegs: [],
    heading: '232°',
  },
  { leg: 'a way round the Lizard', safeLegs: [legRoundLizard], heading: '180°' },
])('the tooltip shows the initial course of a leg as it is drawn: $leg', ({ safeLegs, heading }) => {
  expect(waypointTooltip({ route, safeLegs }, 0, textsIn('en'))).toContain(`Heading <b>${heading}</b>`);
  expect(waypointTooltip({ route, safeLegs }, 1, textsIn('en'))).toContain('Final destination');
});
