/*
 * Shows how a boat speed set with a stepper measures up to the polar, for the active route as a
 * whole and leg by leg. The speed is the state held here; polar, passage and waypoints come from
 * hooks, and computeSailingPerformance turns them into figures on each render. The result feeds a
 * gauge, the best and worst legs, and a table with one row per leg, where legs without figures
 * under sail keep their place. Colours come from two tables of bounds that are searched from the
 * lowest up, so the order of their entries matters.
 */
import { ActionIcon } from '@mantine/core';
import { Minus, Plus } from 'lucide-react';
import { useState } from 'react';
import { formatDaysHoursMinutes } from '../../core/i18n/durations';
import { formatNumber } from '../../core/i18n/format';
import { type Text, useText } from '../../core/i18n/texts';
import { Figures, UNKNOWN } from '../../core/kit/Figures';
import kit from '../../core/kit/kit.module.css';
import { Section } from '../../core/kit/Panel';
import { Waiting } from '../../core/kit/phases';
import { Notice } from '../../core/kit/signals';
import { Tooltip } from '../../core/kit/Tooltip';
import { ArcGauge } from '../../onboard/instruments/ArcGauge';
import { nameOfWaypoint } from '../../planning/routes/alongRoute';
import { fromTo } from '../../planning/routes/fromTo';
import { NoRoute } from '../../planning/routes/NoRoute';
import { activePassage, useUserRoutes } from '../../planning/routes/useUserRoutes';
import { DepartureField } from '../passage/DepartureField';
import { PassageStart } from '../passage/PassageStart';
import { useForecastOnTheWay, useWholePassage } from '../passage/usePassage';
import { PolarNote } from '../polar/PolarNote';
import { speedsKey } from '../polar/polar';
import { activePolar, usePolarSelection } from '../polar/usePolarSelection';
import styles from '../routing.module.css';
import { performance as texts } from './performanceTexts';
import { computeSailingPerformance, type LegPerformance, type UnderSail } from './sailingPerformance';

/** Ratings of the boat speed, in percent of the polar speed. */
const CLASSES: readonly { below: number; label: Text; colour: string }[] = [
  { below: 60, label: texts.poor, colour: '#f87171' },
  { below: 80, label: texts.belowTarget, colour: '#fb923c' },
  { below: 95, label: texts.good, colour: '#4ade80' },
  { below: 110.001, label: texts.onTarget, colour: '#facc15' }, // includes 110
  { below: Number.POSITIVE_INFINITY, label: texts.aboveTarget, colour: '#38bdf8' },
];
/**
 * Takes the first class whose bound lies above the efficiency, so a bound itself belongs to the
 * next class: 79.9 is below target, 80 is good. The cast relies on the efficiency being capped at
 * 200 while the last bound is infinite.
 */
const classOf = (efficiency: number) =>
  CLASSES.find(({ below }) => efficiency < below) as (typeof CLASSES)[0];

/** Colours of the heel, up to that many degrees. From 25° on the boat should be reefed. */
const HEEL_COLOURS = [
  { upTo: 10, colour: '#4ade80' },
  { upTo: 15, colour: '#facc15' },
  { upTo: 25, colour: '#fb923c' },
  { upTo: 30, colour: '#f87171' },
  { upTo: Number.POSITIVE_INFINITY, colour: '#ef4444' },
];
/**
 * The lower limit keeps the entered speed above zero. From the initial 6 knots, ten presses reach
 * it.
 */
const MIN_KN = 1;
const MAX_KN = 20;
/**
 * Halves are exact in binary, so repeated steps add up without rounding errors.
 */
const STEP_KN = 0.5;
const DEFAULT_KN = 6;

/** Compares a boat speed that the sailor sets with the polar, for each leg of the active route. */
export function PerformancePanel() {
  const t = useText();
  const polar = usePolarSelection(activePolar);
  const passage = useWholePassage();
  // Hooks must run in the same order on every render. A missing polar is therefore passed on as a
  // null passage, and the early returns wait until after useState.
  const { isLoading } = useForecastOnTheWay(polar ? passage : null);
  const waypoints = useUserRoutes((s) => activePassage(s)?.waypoints);
  const [speed, setSpeed] = useState(DEFAULT_KN);
  if (!polar) return <Notice signal="info">{t(texts.noPolar)}</Notice>;
  if (!passage || !waypoints) return <NoRoute />;

  const { legs, overall, bestLeg, worstLeg } = computeSailingPerformance(polar, passage.legs, speed);
  // True if some leg has hours in known wind, sailed or motored. It picks the wording of the
  // notice when there is nothing to compare.
  const isKnown = legs.some(({ sailingHours, motoringHours }) => sailingHours + motoringHours > 0);
  // Leg i runs from waypoint i to waypoint i + 1, so the waypoints must be those of the route that
  // the passage was computed for.
  const legName = ({ legIndex }: LegPerformance) =>
    fromTo(nameOfWaypoint(waypoints, legIndex), nameOfWaypoint(waypoints, legIndex + 1));
  // Clamps after adding, so a press at a limit changes nothing: 20 + 0.5 falls back to 20, and 1 −
  // 0.5 to 1.
  const step = (changeKn: number) => setSpeed(Math.min(MAX_KN, Math.max(MIN_KN, speed + changeKn)));
  // Gives undefined for a null leg and null for one without figures under sail. At 6 knots against
  // a target of 8, the value is 75, in the colour of the class from 60 to 80.
  const legFigure = (leg: LegPerformance | null, label: Text) =>
    leg?.underSail && {
      label: t(label, { leg: legName(leg) }),
      value: formatNumber(leg.underSail.efficiency, 0),
      unit: `% · ${formatNumber(speed, 1)} / ${formatNumber(leg.underSail.targetSpeed, 1)} kts`,
      scale: classOf(leg.underSail.efficiency).colour,
    };
  // With fewer than two comparable legs, both entries are empty. They have to go before the length
  // decides whether Figures is rendered.
  const extremes = [legFigure(bestLeg, texts.bestLeg), legFigure(worstLeg, texts.worstLeg)].filter(
    (figure) => figure !== null && figure !== undefined,
  );
  // While the forecast loads, figures that already exist stay on screen. The notice that there are
  // none waits for the end of loading, because unknown hours may still be filled in.
  return (
    <div className={styles.stack}>
      <span className={kit.note}>{t(texts.infoBox)}</span>
      <PolarNote name={polar.name} speeds={speedsKey(polar)} />
      <PassageStart passage={passage} />
      <DepartureField />
      <fieldset className={styles.stepper} aria-label={t(texts.boatSpeed)}>
        {t(texts.boatSpeed)}
        <ActionIcon variant="default" size={36} aria-label={t(texts.slower)} onClick={() => step(-STEP_KN)}>
          <Minus size={16} />
        </ActionIcon>
        <output>
          <b>{formatNumber(speed, 1)}</b> kts
        </output>
        <ActionIcon variant="default" size={36} aria-label={t(texts.faster)} onClick={() => step(STEP_KN)}>
          <Plus size={16} />
        </ActionIcon>
      </fieldset>
      {isLoading && <Waiting lines={1}>{t(texts.fetching)}</Waiting>}
      {!overall && !isLoading && (
        <Notice signal="info">{t(isKnown ? texts.allMotoring : texts.unknown)}</Notice>
      )}
      {overall && <EfficiencyGauge {...overall} boatSpeed={speed} />}
      {extremes.length > 0 && <Figures figures={extremes} />}
      <Section title={t(texts.perLeg)}>
        <div className={styles.wide}>
          <table className={styles.rows}>
            <thead>
              <tr>
                <th>{t(texts.leg)}</th>
                <th>TWS</th>
                <th>TWA</th>
                <th>{t(texts.heel)}</th>
                <th>{t(texts.target)}</th>
                <th>%</th>
              </tr>
            </thead>
            <tbody>
              {legs.map((leg) => (
                <PerformanceLegRow key={leg.legIndex} leg={leg} name={legName(leg)} />
              ))}
            </tbody>
          </table>
        </div>
      </Section>
    </div>
  );
}

/** The efficiency of the whole passage as a gauge, with the polar's target speed. */
function EfficiencyGauge({
  boatSpeed,
  efficiency,
  targetSpeed,
  tws,
  twa,
  heelDeg,
}: UnderSail & { boatSpeed: number }) {
  const t = useText();
  const { label, colour } = classOf(efficiency);
  // Compares with the mean target, whereas the efficiency is a mean of the legs' percentages, so
  // the two needn't agree. At 6 knots on two equally long legs with targets of 4 and 8, the
  // difference is 0, but the efficiency is (150 + 75) / 2 = 112.5%.
  const differenceKn = boatSpeed - targetSpeed;
  // The dial ends at 200 because the efficiency is capped there; the mark at 100 stands for the
  // polar speed.
  return (
    <div className={styles.gauge}>
      <div>
        <ArcGauge value={efficiency} max={200} parts={4} decimals={0} unit="%" colour={colour} mark={100} />
        <b>{t(label)}</b>
        <div className={kit.note}>
          {differenceKn >= 0 && '+'}
          {formatNumber(differenceKn, 1)} kts
        </div>
      </div>
      <Figures
        figures={[
          { label: t(texts.target), value: formatNumber(targetSpeed, 1), unit: 'kts' },
          { label: 'TWS', value: formatNumber(tws, 0), unit: 'kts' },
          { label: 'TWA', value: formatNumber(twa, 0), unit: '°' },
        ]}
      />
      <Tooltip content={t(texts.heelHint)}>
        <span>
          {t(texts.heel)} <Heel degrees={heelDeg} />
        </span>
      </Tooltip>
    </div>
  );
}

/**
 * The bounds are inclusive here, unlike those of classOf: 10° is still in the first band, 10.4° is
 * in the second although it is also printed as 10. The key needs its cast because React's style
 * type doesn't list custom properties.
 */
const Heel = ({ degrees }: { degrees: number }) => (
  <span
    className="scaled"
    style={{ ['--scale' as string]: HEEL_COLOURS.find(({ upTo }) => degrees <= upTo)?.colour }}
  >
    ~{formatNumber(degrees, 0)}°
  </span>
);

function PerformanceLegRow({ leg, name }: { leg: LegPerformance; name: string }) {
  const t = useText();
  const { underSail, motoringHours, unknownHours } = leg;
  // Holds only if the whole leg is motored in known wind. With 3 hours under engine and 2 without
  // forecast it is false: the last column shows the placeholder, and both durations appear below
  // the name.
  const isMotoring = !underSail && motoringHours > 0 && unknownHours === 0;
  // A fully motored leg already says so in the last column, so its engine hours aren't repeated
  // here.
  const otherHours = [
    motoringHours > 0 && !isMotoring && t(texts.motorHours, { hours: formatDaysHoursMinutes(motoringHours) }),
    unknownHours > 0 && t(texts.unknownHours, { hours: formatDaysHoursMinutes(unknownHours) }),
  ].filter(Boolean);
  // Tests for undefined rather than for a falsy value, so that a real 0 is printed as a number.
  const figure = (value: number | undefined, decimals = 0) =>
    value === undefined ? UNKNOWN : formatNumber(value, decimals);
  return (
    <tr>
      <th>
        {name}
        {otherHours.length > 0 && <div className={kit.note}>{otherHours.join(' · ')}</div>}
      </th>
      <td>{figure(underSail?.tws)}</td>
      <td>{figure(underSail?.twa)}</td>
      <td>{underSail ? <Heel degrees={underSail.heelDeg} /> : UNKNOWN}</td>
      <td>{figure(underSail?.targetSpeed, 1)}</td>
      <td>
        {underSail ? (
          <span className="scaled" style={{ ['--scale' as string]: classOf(underSail.efficiency).colour }}>
            {figure(underSail.efficiency)}
          </span>
        ) : isMotoring ? (
          t(texts.motor)
        ) : (
          UNKNOWN
        )}
      </td>
    </tr>
  );
}
