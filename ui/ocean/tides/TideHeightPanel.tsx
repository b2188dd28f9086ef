/*
 * Shows the state of the tide service or, once it is online, the controls and the colour scale of
 * the tide heights. It loads no heights itself: they come from the `useTideHeights` store, which
 * `TideHeightOverlay` fills. The buttons in `Hours` call `stepTideHour`; the new moment makes the
 * overlay request another grid, and the result comes back here as `load` and `grid`.
 */
import { ActionIcon, Button } from '@mantine/core';
import { ChevronLeft, ChevronRight } from 'lucide-react';
import { formatWithUnit } from '../../core/i18n/format';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { dayAndClockText } from '../../core/i18n/times';
import { type Condition, StateMark } from '../../core/kit/signals';
import { Tooltip } from '../../core/kit/Tooltip';
import { Legend } from '../../core/map/legends/Legend';
import legends from '../../core/map/legends/legends.module.css';
import { tides } from '../oceanTexts';
import { layers } from '../texts';
import { TIDE_SCALE } from './tideGrid';
import { mayHaveTideServer } from './tideService';
import styles from './tides.module.css';
import { MAX_OFFSET_HOURS, stepTideHour, useTideHeights, useTideMoment } from './useTideHeights';

/**
 * Maximum number of remarks, on waters with an unusual tide or none, that are shown in full. If there are more, only their number
 * is shown, to keep the legend small.
 */
const MAX_REMARKS = 2;

/**
 * A state missing here gets the mark 'off' in the panel.
 */
const CONDITIONS: Record<string, Condition> = {
  undecided: 'starting',
  starting: 'starting',
  offline: 'failed',
};

/**
 * Needs a text for each state in which the hours aren't shown: unlike `CONDITIONS`, it is read
 * without a fallback.
 */
const STATES = { undecided: tides.connecting, starting: tides.starting, offline: tides.offline };

/**
 * Legend of the tide heights: the time that they are for, with buttons for the hour before and after it, and the colour scale.
 */
export function TideHeightPanel() {
  const t = useText();
  const service = useTideHeights((s) => s.service);
  return (
    <Legend title={layers.tideHeight}>
      <div className={styles.panel}>
        {service === 'online' ? (
          <Hours />
        ) : (
          <>
            <StateMark condition={CONDITIONS[service] ?? 'off'}>{t(STATES[service])}</StateMark>
            {service === 'offline' && (
              <p className={legends.source}>
                {t(mayHaveTideServer() ? tides.offlineHint : tides.desktopOnly)}
              </p>
            )}
          </>
        )}
      </div>
    </Legend>
  );
}

function Hours() {
  const t = useText();
  const { offsetHours, isTooFar, load, grid } = useTideHeights();
  const clock = dayAndClockText(useTideMoment(), useContentLanguage());
  // An offset of 0 adds nothing to the clock. A plus has to be put before 3, while -3 brings its
  // own sign.
  const offset = offsetHours ? ` (${offsetHours > 0 ? '+' : ''}${formatWithUnit(offsetHours, 'h')})` : '';
  // `hours` is -1 or 1, so the product is the end of the range in that direction, and the button
  // is disabled there. The button between the two steps by `-offsetHours`, which brings the offset
  // back to 0.
  const step = (hours: number, label: string, Icon: typeof ChevronLeft) => (
    <Tooltip content={label}>
      <ActionIcon
        size={36}
        variant="default"
        aria-label={label}
        disabled={offsetHours === hours * MAX_OFFSET_HOURS}
        onClick={() => stepTideHour(hours)}
      >
        <Icon size={20} />
      </ActionIcon>
    </Tooltip>
  );
  // Without a grid all three take their defaults. A default replaces only undefined; a null height
  // stays null, which means the same here.
  const { min_height: min = null, max_height: max = null, remarks = [] } = grid?.heights ?? {};
  // Compared with null, since 0 m is a valid height.
  const isKnown = min !== null && max !== null;
  // The status line shows the first that applies: too far out, failed, busy, the range, no tide.
  // Apart from the zoom, the colour scale depends on the grid alone, so it stays while another
  // hour loads and after a failure.
  return (
    <>
      <div className={styles.hours}>
        {step(-1, t(tides.previous), ChevronLeft)}
        <Button
          flex={1}
          title={t(tides.chartTime)}
          aria-pressed={offsetHours === 0}
          color={offsetHours === 0 ? 'yellow' : undefined}
          variant={offsetHours === 0 ? 'light' : 'default'}
          onClick={() => stepTideHour(-offsetHours)}
        >
          {clock}
          {offset}
        </Button>
        {step(1, t(tides.next), ChevronRight)}
      </div>
      <div className={styles.state} role="status">
        {isTooFar ? (
          t(tides.zoomHint)
        ) : load === 'failed' ? (
          <StateMark condition="failed">{t(tides.failed)}</StateMark>
        ) : load === 'busy' ? (
          <StateMark condition="starting">{t(tides.loading)}</StateMark>
        ) : isKnown ? (
          `${formatWithUnit(min, 'm', 1)} — ${formatWithUnit(max, 'm', 1)}`
        ) : (
          grid && remarks.length === 0 && <StateMark condition="off">{t(tides.none)}</StateMark>
        )}
      </div>
      {!isTooFar && remarks.length > 0 && (
        <p className={`${legends.source} ${styles.remarks}`}>
          {remarks.length > MAX_REMARKS
            ? t(tides.oddWaters, { count: remarks.length })
            : remarks.map((remark) => t(remark)).join(' ')}
        </p>
      )}
      {isKnown && !isTooFar && (
        <>
          <div className={legends.scale} style={{ background: TIDE_SCALE }} />
          <div className={legends.scaleNames}>
            <span>{t(tides.low)}</span>
            <span>{t(tides.high)}</span>
          </div>
        </>
      )}
    </>
  );
}
