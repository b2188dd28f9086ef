/*
 * Shows the water depth on an arc gauge whose coloured bands and mark follow the boat's draught,
 * and raises an alert when the depth falls below it. The draught comes from the settings and may
 * be an assumed value, which the line above the gauge then says. Bands, needle colour, mark and
 * alarm all use the same draught, so they move together when it changes.
 */
import { useMemo } from 'react';
import { formatWithUnit } from '../../core/i18n/format';
import { useText } from '../../core/i18n/texts';
import { Tooltip } from '../../core/kit/Tooltip';
import { common } from '../../core/kit/texts';
import { useDraught } from '../../core/settings/draught';
import { depthPath } from '../signalk/readingAge';
import { useAges, useReadings } from '../signalk/useReadings';
import { ArcGauge } from './ArcGauge';
import styles from './instruments.module.css';
import { instruments } from './instrumentTexts';
import { Instrument } from './Reading';
import { depthBands, depthColor } from './scales';

/**
 * Serves as the gauge's end and as the cap for the bands, so that no band runs past the scale.
 */
const DEPTH_GAUGE_MAX_M = 50;

/** The depth on a gauge, with an alarm when it is less than the boat's draft. */
export function DepthInstrument() {
  const t = useText();
  const depth = useReadings(({ environment }) => environment.depth);
  // The path of the depth depends on which readings have been seen, so it is chosen first and then
  // used to look up the age.
  const path = useReadings(({ seenAt }) => depthPath(seenAt));
  const age = useAges()[path];
  const { draughtM: keelDepth, isAssumed } = useDraught();
  // The array keeps its identity until the draught changes, so a new depth does not build the
  // bands again.
  const bands = useMemo(() => {
    const upperEnds = depthBands(keelDepth).map(({ below, colour }) => ({
      to: Math.min(below, DEPTH_GAUGE_MAX_M),
      colour,
    }));
    // Each band begins where the one before it ends, the first at 0. If two limits lie beyond 50
    // m, both are capped to 50; the second band would then run from 50 to 50, and the filter drops
    // it.
    return upperEnds
      .map((band, i) => ({ ...band, from: upperEnds[i - 1]?.to ?? 0 }))
      .filter(({ from, to }) => from < to);
  }, [keelDepth]);
  // An unknown depth raises no alarm, and neither does a depth equal to the draught.
  const isShallow = depth !== null && depth < keelDepth;
  return (
    <Instrument title={t(instruments.depth)}>
      <Tooltip content={t(instruments.keelTooltip)} position="top">
        <div className={styles.draught}>
          {isAssumed
            ? t(instruments.keelAssumed, { keel: formatWithUnit(keelDepth, 'm') })
            : `${t(instruments.keel)}${t(common.colon)} ${formatWithUnit(keelDepth, 'm', 1)}`}
        </div>
      </Tooltip>
      <Tooltip content={t(instruments.depthTooltip)} position="top">
        <div className={isShallow ? styles.alarming : undefined} role={isShallow ? 'alert' : undefined}>
          <ArcGauge
            value={depth}
            max={DEPTH_GAUGE_MAX_M}
            unit="m"
            colour={depthColor(depth, keelDepth)}
            bands={bands}
            mark={keelDepth}
            age={age}
          />
          {isShallow && <div className={styles.shallow}>{t(instruments.shallow)}</div>}
        </div>
      </Tooltip>
    </Instrument>
  );
}
