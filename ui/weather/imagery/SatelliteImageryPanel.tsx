/*
 * Lets the user pick a provider and a kind of image, step through or play the frames, and set the
 * opacity. Nothing is kept here: the controls write to the shared imagery state and the texts are
 * read back from it, so the layer that draws the tiles and this panel agree without calling each
 * other. A frame is a time in milliseconds, null for the newest image of a service without times,
 * or undefined while there is none. The checks below have to keep null and undefined apart.
 */
import { Slider } from '@mantine/core';
import { Pause, Play, RefreshCw, SkipBack, SkipForward } from 'lucide-react';
import { formatWithUnit } from '../../core/i18n/format';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { dayAndClockText, daysFromToday, dayText } from '../../core/i18n/times';
import { IconButton } from '../../core/kit/IconButton';
import kit from '../../core/kit/kit.module.css';
import { Chip, ChoiceChip, Notice } from '../../core/kit/signals';
import { Tabs } from '../../core/kit/Tabs';
import { useNow } from '../../core/kit/useNow';
import { useOverlays } from '../../core/session/overlays';
import { useChartPlace } from '../../core/session/useChartPlace';
import { showPlace } from '../../core/session/useFlyTo';
import styles from './imagery.module.css';
import { layersOf, SAT_PROVIDERS, type SatLayer, type SatProvider } from './imageryLayers';
import { imageryTexts as texts } from './imageryTexts';
import {
  chooseFrame,
  chooseLayer,
  type FrameTime,
  refreshImagery,
  shownFrame,
  useImagery,
} from './useImagery';

/**
 * Passed to `useNow` for the name of the frame, which needs the current time only to tell whether
 * a daily image is today's.
 */
const MINUTE_MS = 60_000;

/** Panel to choose the kind of satellite or radar images, and to play them. */
export function SatelliteImageryPanel() {
  const t = useText();
  const { layer, state, opacity } = useImagery();
  // Only the zoom is subscribed to, since the notice about a chart that is zoomed out too far
  // depends on it. The centre is read when a choice is made.
  const zoom = useChartPlace((s) => s.zoom);
  // Used by the tabs and by the chips. A tab passes the first kind of its provider.
  const choose = (next: SatLayer) => {
    chooseLayer(next);
    const { lat, lng } = useChartPlace.getState().center;
    // Zooms in about the present centre when the new kind has no images at this zoom. With a
    // `minZoom` of 5, a chart at zoom 3 goes to 5 and one at zoom 8 stays. Kinds without a
    // `minZoom` never move the chart.
    if (next.minZoom && zoom < next.minZoom) showPlace(lat, lng, next.minZoom);
  };
  // Includes the selected kind, so a provider with a single kind gives a length of 1 and no chips
  // are drawn.
  const kinds = layersOf(layer.provider);
  const visibleFrame = useImagery(shownFrame);
  // The cast only satisfies the type of the set. For an undefined frame the result is not used,
  // because the next line tests for that first.
  const isFrameLoaded = useImagery((s) => s.loaded.has(visibleFrame as FrameTime));
  // Also true when the list of frames is there but the shown one still lacks tiles, as after a
  // jump to a frame that isn't preloaded. Null counts as a frame here; undefined doesn't, so a
  // state such as "failed" isn't accompanied by the loading text.
  const isWaiting = state === 'loading' || (visibleFrame !== undefined && !isFrameLoaded);
  return (
    <div className={styles.rows}>
      <Tabs<SatProvider>
        level="boxes"
        label={t(texts.provider)}
        selected={layer.provider}
        onSelect={(provider) => choose(layersOf(provider)[0] as SatLayer)}
        tabs={SAT_PROVIDERS.map(({ id, name }) => ({ id, label: name }))}
      />
      {kinds.length > 1 && (
        <div className={styles.kinds}>
          {kinds.map((kind) => (
            <ChoiceChip key={kind.id} chosen={kind.id === layer.id} onChoose={() => choose(kind)}>
              {t(kind.label)}
            </ChoiceChip>
          ))}
        </div>
      )}
      {isWaiting && <span className={kit.note}>{t(texts.loading)}</span>}
      {state === 'nothing' && <span className={kit.note}>{t(texts.noRadar)}</span>}
      {state === 'failed' && <Notice signal="danger" title={t(texts.failed)} />}
      {state === 'night' && <span className={kit.note}>{t(texts.night)}</span>}
      {state === 'incomplete' && <Notice signal="warn" title={t(texts.incomplete)} />}
      {layer.minZoom && zoom < layer.minZoom && <Notice signal="warn" title={t(texts.tooFar)} />}
      <Player />
      {layer.provider === 'rainviewer' && <span className={kit.note}>{t(texts.radarReach)}</span>}
      <div className={styles.row}>
        <span>{t(texts.opacity)}</span>
        <Slider
          className={styles.slider}
          thumbLabel={t(texts.opacity)}
          label={null}
          min={0.1}
          max={1}
          step={0.05}
          value={opacity}
          onChange={(value) => useImagery.setState({ opacity: value })}
        />
        <span className={styles.percent}>{formatWithUnit(opacity * 100, '%', 0)}</span>
        <IconButton icon={RefreshCw} label={t(texts.refresh)} onClick={refreshImagery} />
      </div>
    </div>
  );
}

/**
 * Buttons, slider and name of the shown frame. The position in `frames` is worked out anew on each
 * render, and the buttons and the slider hand a position back to `chooseFrame`. With a single
 * frame only its name remains.
 */
function Player() {
  const t = useText();
  const { layer, frames, loaded, isPlaying } = useImagery();
  const hasSynoptic = useOverlays((s) => s.showSynoptic);
  const visibleFrame = useImagery(shownFrame);
  const index = frames.indexOf(visibleFrame as FrameTime);
  // Must stay below the hooks, which React needs in the same order on every render. It also keeps
  // the -1 that `indexOf` gives for undefined from reaching the slider.
  if (visibleFrame === undefined) return null;
  // Null has no time to compare, so it never counts as a forecast.
  const isForecast = visibleFrame !== null && visibleFrame > Date.now();
  // Applies only to web map service layers with a known time, while the synoptic overlay is on.
  const leadsIsobars = hasSynoptic && visibleFrame !== null && layer.wmsLayer !== undefined;
  return (
    <>
      {frames.length > 1 && (
        <div className={styles.row}>
          <IconButton
            icon={SkipBack}
            label={t(texts.previous)}
            size={36}
            disabled={index === 0}
            onClick={() => chooseFrame(index - 1)}
          />
          <IconButton
            icon={isPlaying ? Pause : Play}
            label={t(isPlaying ? texts.pause : texts.play)}
            size={44}
            onClick={() => useImagery.setState({ isPlaying: !isPlaying })}
          />
          <IconButton
            icon={SkipForward}
            label={t(texts.next)}
            size={36}
            disabled={index === frames.length - 1}
            onClick={() => chooseFrame(index + 1)}
          />
          <Slider
            className={styles.slider}
            thumbLabel={t(texts.time)}
            label={null}
            min={0}
            max={frames.length - 1}
            value={index}
            onChange={chooseFrame}
          />
        </div>
      )}
      <div className={styles.row}>
        <b>
          <FrameName time={visibleFrame} />
        </b>
        {isForecast && <Chip signal="warn">{t(texts.forecast)}</Chip>}
        <span className={styles.spacer} />
        {frames.length > 1 && loaded.size < frames.length && (
          <span className={kit.note}>{t(texts.loaded, { count: loaded.size, all: frames.length })}</span>
        )}
      </div>
      {leadsIsobars && <span className={kit.note}>{t(texts.leadsIsobars)}</span>}
    </>
  );
}

/**
 * Names a frame by its day for daily images, and by day and clock time for others.
 */
function FrameName({ time }: { time: FrameTime }) {
  const t = useText();
  const language = useContentLanguage();
  const now = useNow(MINUTE_MS);
  const isDaily = useImagery((s) => s.layer.provider === 'nasa');
  // Has to come before the other cases, which format a number.
  if (time === null) return t(texts.newest);
  if (!isDaily) return dayAndClockText(time, language);
  return daysFromToday(time, now) === 0 ? t(texts.today) : dayText(time, language);
}
