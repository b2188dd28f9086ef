/*
 * Divides the chart room between the main chart, which is narrowed by its CSS, and a second map
 * drawn beside it through a portal. One number, the main chart's width in per cent, places both
 * charts, their labels and the divider. The divider changes that number by dragging, arrow keys or
 * a double click. What the second chart shows comes from `useComparedView` and reaches its layers
 * through the `ComparedWeather` context, while the main chart keeps its own view and time.
 */
import type { Map as LeafletMap } from 'leaflet';
import { Link, Unlink, X } from 'lucide-react';
import {
  type CSSProperties,
  type KeyboardEvent,
  type PointerEvent,
  useContext,
  useEffect,
  useMemo,
  useState,
} from 'react';
import { createPortal } from 'react-dom';
import { useMap } from 'react-leaflet';
import { useContentLanguage } from '../../core/i18n/language';
import { type Text, useText } from '../../core/i18n/texts';
import { keepFree, notifyMoveRef, secondChart, useChartRoom } from '../../core/kit/chartRoom';
import { IconButton } from '../../core/kit/IconButton';
import { MapView } from '../../core/map/MapView';
import { ChartGround } from '../../core/map/useLightChart';
import { setOverlay, useOverlays } from '../../core/session/overlays';
import { type Moment, useShown } from '../../core/session/useShown';
import { SETTINGS_STORAGE_KEYS, useSetting } from '../../core/settings/settings';
import { CoastLayer } from '../../geo/land/CoastLayer';
import { shownArea, useForecastAreas } from '../areas/useForecastAreas';
import { ComparedWeather, type ShownWeather } from '../chart/shownWeather';
import { useForecastView } from '../chart/useForecastView';
import { ForecastLayer } from '../ForecastLayer';
import { useGribStack } from '../grib/files/useGribStack';
import { momentText } from '../momentText';
import { pressure } from '../pressure/texts';
import { MODES } from '../ViewChoice';
import { ComparedPressure } from './ComparedPressure';
import styles from './split.module.css';
import { split as texts } from './texts';
import { useComparedView } from './useComparedView';
import { useLinkBetween, useLinkedMaps } from './useLinkedMaps';

/** Widths of the main chart in per cent: initial, minimum, and change by an arrow key. */
const HALF = 50;
/**
 * Applies to both sides: the main chart keeps between 25 and 75 per cent.
 */
const MIN_PERCENT = 25;
const KEY_PERCENT = 5;

/**
 * One constant array, so that the map gets the same `menu` object on each render.
 */
const NO_MENU: readonly never[] = [];

/** Split screen: a second chart on the right that shows other weather or another time than the main one. */
export function SplitScreenView() {
  const main = useMap();
  const room = useChartRoom((s) => s.room);
  const [percent, setPercent] = useState(HALF);
  // Null until the second map reports that it is ready, and again after its clean-up.
  const [second, setSecond] = useState<LeafletMap | null>(null);
  useLinkBetween(main, second);
  // At 60 per cent the main chart ends 40% from the right edge, where the second one begins. The
  // clean-up gives the main chart its full width back when the split screen closes; it also runs
  // before each new width is set.
  useEffect(() => {
    const { style } = main.getContainer();
    style.right = `${100 - percent}%`;
    style.setProperty('--controls-right', '40px'); // keeps the main chart's zoom buttons clear of the divider's buttons
    return () => {
      style.right = '';
      style.removeProperty('--controls-right');
    };
  }, [main, percent]);
  // The empty dependency list keeps this callback the same for the component's lifetime, so
  // dragging the divider doesn't hand the map a new one. The function it returns forgets the map,
  // so that the link doesn't hold on to a removed one.
  const onSecondReady = useMemo(
    () => (map: LeafletMap) => {
      setSecond(map);
      return () => setSecond(null);
    },
    [],
  );

  const view = useComparedView();
  // Taken apart so that the memo below depends on the single values and not on the identity of
  // `view`.
  const { viewMode, windStyles, waveSubMode, at, span, from } = view;
  // Readers of the context render again when this object changes. Without the memo, each step of a
  // drag would make a new one and redraw the weather. `isMain` tells them that they are on the
  // second chart.
  const comparedWeather = useMemo(
    (): ShownWeather => ({
      view: { viewMode, windStyles, waveSubMode },
      moment: { at, span, from },
      isMain: false,
    }),
    [viewMode, windStyles, waveSubMode, at, span, from],
  );
  const mainMode = useForecastView((s) => s.viewMode);
  const mainMoment = useShown();
  // Either pressure layer adds the same word to the main chart's label.
  const hasIsobars = useOverlays((s) => s.showIsobars || s.showSynoptic);
  const hasWeather = useHasWeather();
  // Gives the second map the same ground as the main one.
  const ground = useContext(ChartGround);
  const shomKey = useSetting(SETTINGS_STORAGE_KEYS.shomApiKey);
  // Has to stay below the hooks, which React needs to run in the same order on each render.
  // Without a room there is no element to draw into.
  if (!room) return null;
  return createPortal(
    <>
      <ChartLabel
        contents={[...(hasWeather ? [MODES[mainMode]] : []), ...(hasIsobars ? [pressure.isobars] : [])]}
        moment={mainMoment}
        place={{ right: `calc(${100 - percent}% + 12px)`, maxWidth: `calc(${percent}% - 24px)` }}
      />
      <div ref={notifyMoveRef} className={styles.second} style={{ left: `${percent}%` }} {...secondChart}>
        <MapView
          initialCenter={main.getCenter()}
          initialZoom={main.getZoom()}
          mapStyle={ground}
          shomKey={shomKey}
          menu={NO_MENU}
          onMapReady={onSecondReady}
        >
          <CoastLayer />
          <ComparedWeather value={comparedWeather}>
            <ForecastLayer />
            {viewMode === 'pressure' && <ComparedPressure />}
          </ComparedWeather>
        </MapView>
        <ChartLabel
          contents={hasWeather || viewMode === 'pressure' ? [MODES[viewMode]] : null}
          moment={view}
          place={{ left: 12, maxWidth: 'calc(100% - 24px)' }}
        />
        <Divider room={room} percent={percent} onChange={setPercent} />
      </div>
    </>,
    room,
  );
}

/** Whether there is a forecast or a GRIB file to draw. */
function useHasWeather() {
  // The selectors return booleans, so a new forecast or file causes no render here unless the
  // answer changes.
  const hasArea = useForecastAreas((s) => shownArea(s) !== null);
  const hasFile = useGribStack((s) => s.gribFile !== null);
  return hasArea || hasFile;
}

/**
 * Null and an empty list differ: null shows the "no weather" text instead of the time, an empty
 * list shows the time alone. The main chart passes a list even without weather, the second chart
 * may pass null.
 */
interface ChartLabelProps {
  /** Names of what is drawn; null if there is no weather. */
  contents: readonly Text[] | null;
  moment: Moment;
  place: CSSProperties;
}

/** Label on a chart that says what it shows, and for which time. */
function ChartLabel({ contents, moment, place }: ChartLabelProps) {
  const t = useText();
  const language = useContentLanguage();
  const time = momentText(moment, language);
  return (
    <div className={styles.shown} style={place} {...keepFree}>
      {contents && contents.length > 0 && <b>{contents.map((name) => t(name)).join(', ')} · </b>}
      {contents ? time : t(texts.noWeather)}
    </div>
  );
}

interface DividerProps {
  /**
   * The element that both charts share; the percentage refers to its width.
   */
  room: HTMLElement;
  /** Width of the main chart. */
  percent: number;
  onChange(percent: number): void;
}

function Divider({ room, percent, onChange }: DividerProps) {
  const t = useText();
  const { linked, toggleLinked } = useLinkedMaps();
  // Keeps drags and key steps within the limits: 10 becomes 25, and 90 becomes 75.
  const change = (newPercent: number) =>
    onChange(Math.max(MIN_PERCENT, Math.min(100 - MIN_PERCENT, newPercent)));
  // Presses on the buttons bubble up to here. Comparing the targets keeps them from starting a
  // drag.
  const onPointerDown = (event: PointerEvent<HTMLElement>) => {
    if (event.target === event.currentTarget) event.currentTarget.setPointerCapture(event.pointerId);
  };
  // With the pointer captured, moves keep arriving when it leaves the narrow divider. The browser
  // ends the capture on release, so no handler for that is needed, and mere hovering is ignored.
  const onPointerMove = (event: PointerEvent<HTMLElement>) => {
    if (!event.currentTarget.hasPointerCapture(event.pointerId)) return;
    // Measured on each move, so the result fits the room's present size. With the room's left edge
    // at 100 and a width of 1000, a pointer at 700 gives 60 per cent.
    const { left, width } = room.getBoundingClientRect();
    change(((event.clientX - left) / width) * 100);
  };
  const onKeyDown = (event: KeyboardEvent) => {
    // Other keys give undefined and are left alone. The right arrow takes 50 to 55 per cent.
    const steps = { ArrowLeft: -1, ArrowRight: 1 }[event.key];
    if (steps) change(percent + steps * KEY_PERCENT);
  };
  return (
    // biome-ignore lint/a11y/useSemanticElements: an <hr> can't be moved
    <div
      className={styles.divider}
      role="separator"
      aria-orientation="vertical"
      aria-label={t(texts.divider)}
      aria-valuenow={Math.round(percent)}
      aria-valuemin={MIN_PERCENT}
      aria-valuemax={100 - MIN_PERCENT}
      tabIndex={0}
      onPointerDown={onPointerDown}
      onPointerMove={onPointerMove}
      onDoubleClick={(event) => event.target === event.currentTarget && onChange(HALF)}
      onKeyDown={onKeyDown}
    >
      <div className={styles.buttons} {...keepFree}>
        <IconButton
          icon={linked ? Unlink : Link}
          label={t(linked ? texts.unlink : texts.link)}
          size={36}
          onClick={toggleLinked}
        />
        <IconButton
          icon={X}
          label={t(texts.close)}
          size={36}
          onClick={() => setOverlay('showSplitScreen', false)}
        />
      </div>
    </div>
  );
}
