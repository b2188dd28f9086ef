/**
 * Measures how well the tide is told at places without a gauge: hides each gauge with more than a metre of tide once, and
 * compares the times with enough water for a keel, as the briefing gives them, with the heights at the hidden gauge.
 *
 *   node tools/run.mjs tools/hiddenGauges.ts
 */

import type { Station } from '@neaps/tide-database';
import { enclosedWaterAt } from '../host/services/tides/enclosedWaters';
import { datumOf, gaugesInUse, MEAN_LEVEL } from '../host/services/tides/gauges';
import { gaugesOfWater } from '../host/services/tides/gaugesOfWater';
import { predictorOf } from '../host/services/tides/tideHeights';
import { heightsForKeel, tideRange } from '../ui/ocean/tides/tideRange';

/** From spring to neap tides. */
const PERIOD = { start: new Date('2026-03-14T00:00Z'), end: new Date('2026-03-29T00:00Z') };
const STEP_S = 20 * 60;
const MIN_RANGE_M = 1;
/** Heights that a boat can need: her draught and the margin below it, less the charted depth. */
const NEEDED_M = [1.5, 2, 2.5, 3, 4];
/** A boat whose window is open with this much too little water touches the ground. */
const MARGIN_M = 0.5;
const NORTH_WEST_EUROPE = ['GB', 'IE', 'FR', 'BE', 'NL', 'DE', 'DK', 'NO'];

const curves = new Map<Station, { time: string; height_m: number }[]>();
function curveOf(station: Station) {
  const curve =
    curves.get(station) ??
    predictorOf(station)
      .getTimelinePrediction({ ...PERIOD, timeFidelity: STEP_S })
      .timeline.map(({ time, level }) => ({ time: time.toISOString(), height_m: level }));
  curves.set(station, curve);
  return curve;
}
const heightsAt = (station: Station) => curveOf(station).map(({ height_m }) => height_m);

const rangeM = ({ datums }: Station) => (datums ? (datums.MHW ?? 0) - (datums.MLW ?? 0) : 0);
const hidden = [...gaugesInUse()].filter(
  (gauge) => gauge.type === 'reference' && rangeM(gauge) > MIN_RANGE_M && datumOf(gauge) !== MEAN_LEVEL,
);

const places = hidden.flatMap((gauge) => {
  const position = { lat: gauge.latitude, lng: gauge.longitude };
  const gauges = gaugesOfWater(position, (other) => other !== gauge && gaugesInUse().has(other));
  if (!gauges) return [];
  const range = tideRange({
    predictions: curveOf(gauges.station),
    other_stations: gauges.others.map((other) => ({ name: other.name, predictions: curveOf(other) })),
  });
  const hasWindow =
    !gauges.isOutOfRange && !enclosedWaterAt(position) && datumOf(gauges.station) !== MEAN_LEVEL;
  return {
    gauge,
    hasWindow,
    names: [gauges.station, ...gauges.others].map(({ name }) => name),
    heights: heightsAt(gauge),
    nearest: heightsAt(gauges.station),
    forKeel: heightsForKeel(range).map(({ heightM }) => heightM),
  };
});
type Place = (typeof places)[number];

const percent = (part: number, of: number) => `${((100 * part) / of).toFixed(1)} %`;

function judge(neededM: number, heightsToldAt: (place: Place) => number[] | null, group: Place[]) {
  const lostParts: number[] = [];
  const aground: Place[] = [];
  for (const place of group) {
    const told = heightsToldAt(place);
    if (!told?.some((height) => height >= neededM)) continue;
    const isOpen = place.heights.map((height, i) => [height, (told[i] as number) >= neededM] as const);
    if (isOpen.some(([height, open]) => open && height < neededM - MARGIN_M)) aground.push(place);
    const usable = isOpen.filter(([height]) => height >= neededM);
    if (usable.length > 0) lostParts.push(usable.filter(([, open]) => !open).length / usable.length);
  }
  lostParts.sort((a, b) => a - b);
  const median = lostParts[Math.floor(lostParts.length / 2)] ?? 0;
  return {
    aground,
    open: lostParts.length,
    lost: percent(median, 1),
    tooLittle: percent(aground.length, group.length),
  };
}

const europe = places.filter(({ gauge }) => NORTH_WEST_EUROPE.includes(gauge.country_code));
const told = ({ hasWindow, forKeel }: Place) => (hasWindow ? forKeel : null);
console.log(
  `${places.length} of ${hidden.length} gauges have others around them; ${europe.length} in north-west Europe`,
);
console.log(`${places.filter(({ hasWindow }) => !hasWindow).length} get no window`);
console.table(
  NEEDED_M.map((neededM) => {
    const { open, lost, tooLittle } = judge(neededM, told, places);
    return {
      'needed, m': neededM,
      'with a window': open,
      'more than half a metre too little': tooLittle,
      'in Europe': judge(neededM, told, europe).tooLittle,
      'usable hours lost, median': lost,
      'with the nearest gauge alone': judge(neededM, ({ nearest }) => nearest, places).tooLittle,
    };
  }),
);
console.log(
  judge(2.5, told, places)
    .aground.map(({ gauge, names }) => `${gauge.country_code} ${gauge.name}: ${names.join(', ')}`)
    .join('\n'),
);
