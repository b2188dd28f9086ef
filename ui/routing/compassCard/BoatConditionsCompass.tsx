import { type CSSProperties, useMemo } from 'react';
import { angleBetween, normalizeAngle180 } from '../../../common/angles';
import { HOUR_MS } from '../../../common/utcTime';
import { formatSailSegmentDuration } from '../../core/i18n/durations';
import { formatNumber } from '../../core/i18n/format';
import { useContentLanguage } from '../../core/i18n/language';
import { type Text, useText } from '../../core/i18n/texts';
import { dayAndClockText } from '../../core/i18n/times';
import { Figures } from '../../core/kit/Figures';
import kit from '../../core/kit/kit.module.css';
import { mantineColors } from '../../core/kit/theme';
import { hourShown, useShown } from '../../core/session/useShown';
import { useWeatherAt } from '../../weather/at/useWeatherAt';
import { useForecastOnTheWay } from '../passage/usePassage';
import { computeSailPlan, pointOfSail, type SailRecommendation, sailsText } from '../sailPlan/sailPlan';
import { useLegOf } from '../sailPlan/useShownLeg';
import { sailPlan } from '../texts';
import { ConditionsDial } from './ConditionsDial';
import styles from './compassCard.module.css';
import { compass as texts } from './compassTexts';
import { currentRelativeToHeading, interpolateRouteAtTime } from './plannedBoat';
import { useChartedPassage } from './useChartedPassage';

/** The planned passage at the chart's time: what the boat meets there, and under which sails. */
export function BoatConditionsCompass() {
  const t = useText();
  const language = useContentLanguage();
  const hourMs = hourShown(useShown());
  const { points, routed, passage } = useChartedPassage();
  const leavesMs = points[0]?.time ?? hourMs;
  // The chart shows whole hours: in that of the departure the boat has just left.
  const timeMs = leavesMs > hourMs && leavesMs < hourMs + HOUR_MS ? leavesMs : hourMs;
  useForecastOnTheWay(passage);
  const weatherAt = useWeatherAt();
  const plan = useMemo(() => computeSailPlan(points), [points]);
  const leg = useLegOf(routed ?? undefined);
  const boat = interpolateRouteAtTime(points, timeMs);
  if (!boat) return null;

  const { phase, courseDeg, headingDeg, speedKn, toGoNm, index } = boat;
  const weather = weatherAt(boat, timeMs);
  const [wind, sea, current] = [weather.wind?.value, weather.sea?.value, weather.current?.value];
  const set = current && currentRelativeToHeading(current.direction, courseDeg, current.velocity);
  // Only known wind advises sails.
  const isSailing = phase === 'underWay' && wind;
  const sail = (isSailing && plan.find(({ endIndex }) => index < endIndex)?.sail) || null;
  const twa = wind && normalizeAngle180(wind.direction - headingDeg);
  const time = (at: number | undefined) => dayAndClockText(at ?? timeMs, language);
  const state = {
    underWay: points[index]?.windDir === null ? t(texts.assumed) : null,
    waiting: t(texts.waiting),
    before: t(texts.before, { time: time(leavesMs) }),
    arrived: t(texts.arrived, { time: time(points.at(-1)?.time) }),
  }[phase];
  return (
    <div className={`${styles.card} face`} style={mantineColors as CSSProperties}>
      <b>{time(timeMs)}</b>
      {state && <div className={kit.note}>{state}</div>}
      <ConditionsDial
        label={t(texts.label)}
        headingDeg={headingDeg}
        windFromDeg={wind?.direction ?? null}
        wavesFromDeg={sea && sea.height > 0.05 ? (sea.direction ?? null) : null}
        currentTowardsDeg={current && set ? current.direction : null}
        sail={sail}
      />
      <Figures
        figures={[
          { label: t(texts.speed), value: speedKn === null ? null : formatNumber(speedKn, 1), unit: 'kn' },
          { label: t(texts.course), value: `${formatNumber(courseDeg, 0)}°` },
          { label: t(texts.toGo), value: formatNumber(toGoNm, 0), unit: 'nm' },
        ]}
      />
      <dl className={styles.conditions}>
        <Condition label={texts.wind} mark="wind">
          {wind
            ? t(texts.from, { value: `${wind.speed.toFixed(0)} kn`, angle: wind.direction.toFixed(0) })
            : t(texts.unknown)}
        </Condition>
        <Condition label={texts.waves} mark="waves">
          {sea ? <Waves height={sea.height} direction={sea.direction} /> : t(texts.unknownWaves)}
        </Condition>
        <Condition label={texts.current} mark="current">
          {!current
            ? t(texts.unknown)
            : set
              ? `${formatNumber(current.velocity, 1)} kn, ${t(texts[set])}`
              : t(texts.none)}
        </Condition>
        {sail && twa !== undefined && (
          <Condition label={sailPlan.sails} mark="sails" colour={sail.color}>
            {t(sailsText(sail.label))}
            {sail.pointOfSail !== 'motoring' &&
              `, ${t(sailPlan[pointOfSail(angleBetween(twa, 0), false)]).toLowerCase()}`}
          </Condition>
        )}
        {leg && (
          <Condition label={texts.shownLeg} mark="leg">
            {[
              Number.isFinite(leg.avgTws) && `${leg.avgTws.toFixed(0)} kn`,
              `${formatNumber(leg.distanceNm, 1)} nm`,
              formatSailSegmentDuration(leg.durationHours),
            ]
              .filter(Boolean)
              .join(' · ')}
          </Condition>
        )}
      </dl>
    </div>
  );
}

function Waves({ height, direction }: { height: number; direction?: number }) {
  const t = useText();
  const value = `${formatNumber(height, 1)} m`;
  return direction === undefined ? value : t(texts.from, { value, angle: direction.toFixed(0) });
}

interface ConditionProps {
  label: Text;
  /** Its colour in the dial. */
  mark: 'wind' | 'waves' | 'current' | 'sails' | 'leg';
  colour?: SailRecommendation['color'];
  children: React.ReactNode;
}

function Condition({ label, mark, colour, children }: ConditionProps) {
  const t = useText();
  return (
    <div>
      <dt>
        <span
          className={`scaled ${styles.mark}`}
          data-mark={mark}
          style={colour ? { ['--scale' as string]: colour } : {}}
        />
        {t(label)}
      </dt>
      <dd>{children}</dd>
    </div>
  );
}
