/*
 * Shows the controls and figures of a replayed crossing, with the `useCrossingReplay` store as the
 * shared state. Components select the fields they need from it, and clicks and slider moves go
 * back into it, which is also how the map layer learns of a new position, colour mode or switch.
 * The matched route is looked up once in the panel and handed down, null if there is none. Figures
 * are computed for the whole crossing and then picked by `currentIndex`, so a seek only picks
 * another element.
 */
import { Button, Progress, Slider, Switch } from '@mantine/core';
import { Gauge, Pause, Play, Thermometer, Wind } from 'lucide-react';
import { memo, useEffect, useRef } from 'react';
import { pathLengthNm } from '../../../common/sphere';
import { localTime } from '../../core/i18n/clock';
import { formatReplayDuration } from '../../core/i18n/durations';
import { formatDate, formatLatLng2, formatNumber } from '../../core/i18n/format';
import { useText } from '../../core/i18n/texts';
import { weatherNames } from '../../core/i18n/weatherNames';
import { Figures } from '../../core/kit/Figures';
import kit from '../../core/kit/kit.module.css';
import { Panel, Section } from '../../core/kit/Panel';
import { ChoiceChip, StateMark } from '../../core/kit/signals';
import { memoizeLast } from '../../core/memoizeLast';
import type { UserRoute } from '../../planning/routes/userRoute';
import { sourceSuffix } from '../automatic/sourceSuffix';
import { replay as texts } from '../logbookTexts';
import { ReplaySparkline } from './ReplaySparkline';
import styles from './replay.module.css';
import { computeReplayStats, signedCrossTrackNm, vmgToWaypoint } from './replayMeasures';
import { REPLAY_COLOR_MODES, REPLAY_SPEEDS, useCrossingReplay } from './useCrossingReplay';
import { useMatchedRoute } from './useMatchedRoute';

const timeText = (timestamp: string) =>
  formatDate(Date.parse(timestamp), { hour: '2-digit', minute: '2-digit' });
/**
 * Includes the day, unlike `timeText`, so that the current position stays unambiguous in a
 * crossing that lasts longer than a day.
 */
const dateTimeText = (timestamp: string) =>
  localTime(Date.parse(timestamp), { day: 'numeric', month: 'short', hour: '2-digit', minute: '2-digit' });
/**
 * Only null and undefined count as missing. Zero is a real reading, such as a boat at rest, and is
 * formatted like any other number.
 */
const numberText = (value: number | null | undefined, decimals: number) =>
  value === null || value === undefined ? null : formatNumber(value, decimals);

/**
 * The selector in `useReplayStats` runs at each store change and in several components, so the
 * result must be reused while `entries` stays the same. Computing it anew would repeat the work
 * for the whole crossing at each step, and new objects would look like changed state to zustand.
 */
const statsOfEntries = memoizeLast(computeReplayStats);

/** The crossing's figures up to the current entry. */
const useReplayStats = () => useCrossingReplay((s) => statsOfEntries(s.entries)[s.currentIndex]);

/** The controls and figures of the replay, above the logbook. */
export function CrossingReplayPanel() {
  const t = useText();
  // The panel itself doesn't select `currentIndex`. The parts that show the position subscribe to
  // it themselves, so a playback step doesn't render the whole panel.
  const playing = useCrossingReplay((s) => s.playing);
  // The effect below depends on the identity of this array. It must stay the same array during
  // playback; a copy made at each step would scroll the page each time.
  const entries = useCrossingReplay((s) => s.entries);
  const route = useMatchedRoute();
  const top = useRef<HTMLDivElement>(null);
  // Scrolls to the panel: the button that starts the replay is far below it.
  // biome-ignore lint/correctness/useExhaustiveDependencies: for each crossing
  useEffect(() => void top.current?.scrollIntoView({ block: 'start' }), [entries]);
  return (
    <div ref={top}>
      <Panel
        title={t(texts.title)}
        note={<StateMark condition={playing ? 'connected' : 'off'} />}
        onClose={useCrossingReplay.getState().close}
      >
        <div className={styles.panel}>
          <PlaybackControls />
          <Timeline />
          <Readings route={route} />
          <Distances route={route} />
          <DisplayOptions hasRoute={route !== null} />
        </div>
      </Panel>
    </div>
  );
}

/** Play, pause and speed. */
function PlaybackControls() {
  const t = useText();
  // Actions are read without subscribing, because only `playing` and `speed` affect what is drawn
  // here.
  const { play, pause, setSpeed } = useCrossingReplay.getState();
  const playing = useCrossingReplay((s) => s.playing);
  const speed = useCrossingReplay((s) => s.speed);
  // Undefined if there is no entry at the current index, for example in an empty crossing. Both
  // times then fall back to zero.
  const stats = useReplayStats();
  // The icon shows what a click will do, not the present state: pause while playing, play
  // otherwise. The label and the handler of the button follow the same condition.
  const Icon = playing ? Pause : Play;
  return (
    <div className={styles.transport}>
      <Button
        variant="filled"
        aria-label={t(playing ? texts.pause : texts.play)}
        onClick={playing ? pause : play}
      >
        <Icon size={16} aria-hidden />
      </Button>
      {REPLAY_SPEEDS.map((factor) => (
        <ChoiceChip key={factor} chosen={factor === speed} onChoose={() => setSpeed(factor)}>
          {factor}x
        </ChoiceChip>
      ))}
      <span className={styles.times}>
        {formatReplayDuration(stats?.elapsedMs ?? 0)} / -{formatReplayDuration(stats?.remainingMs ?? 0)}
      </span>
    </div>
  );
}

/** A slider over the whole crossing, below a curve of the speeds. */
function Timeline() {
  const t = useText();
  const entries = useCrossingReplay((s) => s.entries);
  const index = useCrossingReplay((s) => s.currentIndex);
  const { seekTo } = useCrossingReplay.getState();
  const first = entries[0];
  const current = entries[index];
  const last = entries.at(-1);
  const currentTime = current ? dateTimeText(current.timestamp) : '--:--';
  // The curve gets the position as a fraction: index 25 of 101 entries gives 25 / 100 = 0.25. With
  // one entry the divisor would be 0, hence the check. For the same reason the slider's maximum is
  // at least 1, which keeps its range from being empty.
  return (
    <div>
      <ReplaySparkline entries={entries} currentPct={entries.length > 1 ? index / (entries.length - 1) : 0} />
      <Slider
        thumbLabel={t(texts.position)}
        mb={8}
        min={0}
        max={Math.max(1, entries.length - 1)}
        label={null}
        value={index}
        onChange={seekTo}
      />
      <div className={styles.ends}>
        <span>{first && timeText(first.timestamp)}</span>
        <b>{currentTime}</b>
        <span>{last && timeText(last.timestamp)}</span>
      </div>
    </div>
  );
}

interface RouteProps {
  route: UserRoute | null;
}

/** Movement and weather at the current entry. */
function Readings({ route }: RouteProps) {
  const t = useText();
  const entry = useCrossingReplay((s) => s.entries[s.currentIndex]);
  const stats = useReplayStats();
  if (!entry || !stats) return null;
  // The last waypoint is taken as the destination. It is undefined without a route or if the route
  // has no waypoints, and the VMG then stays null.
  const goal = route?.waypoints.at(-1);
  const vmg = goal ? vmgToWaypoint(entry, goal) : null;
  const { windFrom, pressureFrom } = entry;
  // Only a VMG above zero is coloured: 4.2 gets the good colour, while 0, −1.5 and a missing value
  // keep the default.
  const madeGood = vmg !== null && vmg > 0 ? 'var(--good)' : undefined;
  return (
    <>
      <Figures
        figures={[
          { label: 'SOG', value: numberText(entry.speedKts, 1), unit: 'kts' },
          { label: 'VMG', value: numberText(vmg, 1), unit: 'kts', scale: madeGood },
          {
            label: t(weatherNames.wind) + sourceSuffix(windFrom, t),
            value: numberText(entry.windSpeed, 0),
            unit: 'kts',
          },
          { label: 'HDG', value: numberText(entry.heading, 0), unit: '°' },
        ]}
      />
      <Figures
        figures={[
          { label: t(texts.avgSpeed), value: numberText(stats.avgSpeedKts, 1), unit: 'kts' },
          { label: t(texts.maxSpeed), value: numberText(stats.maxSpeedKts, 1), unit: 'kts' },
          {
            label: t(weatherNames.pressure) + sourceSuffix(pressureFrom, t),
            value: numberText(entry.pressure, 0),
            unit: 'hPa',
          },
        ]}
      />
      <div className={kit.note}>{formatLatLng2(entry.lat, entry.lng)}</div>
    </>
  );
}

/** Cross-track error from which on the figure is amber. */
const OFF_NM = 1;
/** Cross-track error from which on the figure is red. */
const FAR_OFF_NM = 3;
/** Difference to the planned distance above which the figure is amber. */
const LARGE_DELTA_NM = 5;

/** The distance sailed, compared with the planned route if there is one. */
function Distances({ route }: RouteProps) {
  const t = useText();
  const entry = useCrossingReplay((s) => s.entries[s.currentIndex]);
  const stats = useReplayStats();
  if (!entry || !stats) return null;
  const { distanceTraveledNm: sailed, totalDistanceNm: total } = stats;
  // Null without a route. The sign only chooses the word for the side; the number and its colour
  // use the magnitude.
  const crossTrackNm = route && signedCrossTrackNm(entry, route.waypoints);
  const planned = route && pathLengthNm(route.waypoints);
  // The fallback to 0 only keeps the arithmetic valid. Without a planned distance the section that
  // shows the difference isn't rendered. With 52.3 NM sailed and 46 planned, it reads +6.3 and
  // turns amber, as 6.3 is above 5; a shortfall of the same size does too.
  const delta = sailed - (planned ?? 0);
  const offTrackNm = Math.abs(crossTrackNm ?? 0);
  // Each limit belongs to the worse level: 0.9 is good, 1 and 2.9 are amber, 3 is red. The
  // unrounded distance is compared, so 0.96 is still good although one decimal shows it as 1.0.
  const signal = offTrackNm < OFF_NM ? 'good' : offTrackNm < FAR_OFF_NM ? 'warn' : 'danger';
  return (
    <>
      <div className={styles.ends}>
        <span>{t(texts.distance)}</span>
        <b>
          {formatNumber(sailed, 1)} / {formatNumber(total, 1)} NM
        </b>
      </div>
      <Progress aria-label={t(texts.distance)} value={total > 0 ? (100 * sailed) / total : 0} />
      {planned !== null && crossTrackNm !== null && (
        <Section title={t(texts.routeComparison)} note={route?.name}>
          <Figures
            figures={[
              {
                label: 'XTE',
                value: `${t(crossTrackNm >= 0 ? texts.port : texts.starboard)} ${formatNumber(offTrackNm, 1)}`,
                unit: 'NM',
                scale: `var(--${signal})`,
              },
              { label: t(texts.actualDist), value: numberText(sailed, 1), unit: 'NM' },
              { label: t(texts.plannedDist), value: numberText(planned, 1), unit: 'NM' },
              {
                label: t(texts.delta),
                value: `${delta >= 0 ? '+' : '−'}${formatNumber(Math.abs(delta), 1)}`,
                unit: 'NM',
                scale: Math.abs(delta) > LARGE_DELTA_NM ? 'var(--warn)' : undefined,
              },
            ]}
          />
        </Section>
      )}
    </>
  );
}

/**
 * `DisplayOptions` looks up each of `REPLAY_COLOR_MODES` here and destructures the result, so a
 * new mode needs an entry too.
 */
const MODES = {
  wind: { icon: Wind, label: weatherNames.wind },
  speed: { icon: Gauge, label: texts.colorSpeed },
  pressure: { icon: Thermometer, label: weatherNames.pressure },
};
/**
 * Each `name` is a field of the replay store, read by `DisplaySwitch` and passed to `toggle`. `as
 * const` keeps the names as literal types, so a misspelt one fails to compile. The switches appear
 * in this order.
 */
const SWITCHES = [
  { name: 'showPlanned', label: texts.showPlanned, needsRoute: true },
  { name: 'showWindArrows', label: texts.showWind, needsRoute: false },
  { name: 'showWeatherField', label: texts.showWeatherField, needsRoute: false },
  { name: 'showXTECorridor', label: texts.showXTE, needsRoute: true },
  { name: 'followBoat', label: texts.followBoat, needsRoute: false },
] as const;

/** What the chart shows of the crossing. */
const DisplayOptions = memo(({ hasRoute }: { hasRoute: boolean }) => {
  // The only prop is a boolean, so `memo` can skip this section when the panel renders for another
  // reason, such as play or pause.
  const t = useText();
  const mode = useCrossingReplay((s) => s.colorMode);
  const { toggle } = useCrossingReplay.getState();
  return (
    <Section title={t(texts.colorMode)}>
      <div className={styles.transport}>
        {REPLAY_COLOR_MODES.map((colorMode) => {
          const { icon: Icon, label } = MODES[colorMode];
          return (
            <ChoiceChip
              key={colorMode}
              chosen={colorMode === mode}
              onChoose={() => useCrossingReplay.setState({ colorMode })}
            >
              <Icon size={14} aria-hidden /> {t(label)}
            </ChoiceChip>
          );
        })}
      </div>
      <div className={styles.switches}>
        {SWITCHES.map(({ name, label, needsRoute }) => (
          <DisplaySwitch
            key={name}
            label={t(label)}
            name={name}
            isOffered={hasRoute || !needsRoute}
            onToggle={() => toggle(name)}
          />
        ))}
      </div>
    </Section>
  );
});

interface DisplaySwitchProps {
  label: string;
  name: (typeof SWITCHES)[number]['name'];
  /**
   * False if the option needs a route and none was matched.
   */
  isOffered: boolean;
  onToggle: () => void;
}

function DisplaySwitch({ label, name, isOffered, onToggle }: DisplaySwitchProps) {
  // Selects just its own flag, so changing one option doesn't render the other switches. It also
  // follows changes made elsewhere: dragging the chart clears `followBoat`, and that switch goes
  // off.
  const isOn = useCrossingReplay((s) => s[name]);
  // Without a route the switch looks off, but the stored choice is left alone. It shows again as
  // soon as a route is matched.
  return <Switch label={label} checked={isOn && isOffered} disabled={!isOffered} onChange={onToggle} />;
}
