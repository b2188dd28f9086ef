/*
 * Draws a card with one block for each battery, or nothing while no battery is known.
 * BatteriesInstrument reads the list and the table of ages once and hands both to every Battery,
 * which looks up the ages of its own fields. An age that is present marks its value as old, so the
 * value fades and the name line shows an age. Charge is a fraction from 0 to 1 that drives the
 * percentage, the track below it and the icon; a null reading stays distinct from zero in the
 * texts.
 */
import { formatNumber, formatWithUnit } from '../../core/i18n/format';
import { useText } from '../../core/i18n/texts';
import { UNKNOWN } from '../../core/kit/Figures';
import { Tooltip } from '../../core/kit/Tooltip';
import type { BatteryReading } from '../signalk/instrumentSnapshot';
import type { Ages } from '../signalk/readingAge';
import { ifKnown } from '../signalk/units';
import { useAges, useReadings } from '../signalk/useReadings';
import styles from './instruments.module.css';
import { instruments } from './instrumentTexts';
import { Instrument } from './Reading';
import { batterySocColor, batteryVoltageState } from './scales';

/** Charge, voltage and current of each battery. */
export function BatteriesInstrument() {
  const t = useText();
  const batteries = useReadings((data) => data.batteries);
  const ages = useAges();
  // Stays below the hooks: React needs the same hooks in the same order at each render, also when
  // the list becomes empty.
  if (batteries.length === 0) return null;
  return (
    <Instrument title={t(instruments.batteries)}>
      <div className={styles.batteries}>
        {batteries.map((battery) => (
          <Battery key={battery.id} battery={battery} ages={ages} />
        ))}
      </div>
    </Instrument>
  );
}

function Battery({ battery, ages }: { battery: BatteryReading; ages: Ages }) {
  const t = useText();
  const { id, name, voltage, current, stateOfCharge: charge } = battery;
  // A CSS custom property that the percentage and the charge track both receive. The computed key
  // with its cast is there because React's style type has no custom properties.
  const colour = { ['--scale' as string]: batterySocColor(charge) };
  // Ages are stored under the full Signal K path, so id must be the one used in the path, not the
  // displayed name.
  const age = (field: string) => ages[`electrical.batteries.${id}.${field}`];
  const chargeAge = age('capacity.stateOfCharge');
  const voltageAge = age('voltage');
  const currentAge = age('current');
  // One age stands for the whole battery: that of the charge, else of the voltage, else of the
  // current. With a fresh charge and an old voltage, the line shows the voltage's age and only the
  // voltage fades.
  const shownAge = chargeAge ?? voltageAge ?? currentAge;
  return (
    <div className={styles.battery}>
      <div className={styles.batteryLine}>
        <BatteryIcon stateOfCharge={charge} voltage={voltage} />
        <span className={styles.batteryName}>{name || `Bat ${id}`}</span>
        {shownAge && <span className={styles.old}>{shownAge}</span>}
        <Tooltip content={t(instruments.socTooltip)} position="top">
          <strong className={`scaled ${chargeAge ? styles.faded : ''}`} style={colour}>
            {charge === null ? UNKNOWN : formatWithUnit(100 * charge, '%', 0)}
          </strong>
        </Tooltip>
      </div>
      <div className={`scaled ${styles.chargeTrack}`} style={colour}>
        <div style={{ width: `${100 * clamped(charge)}%` }} />
      </div>
      <div className={styles.batteryLine}>
        <Tooltip content={t(instruments.voltageTooltip)} position="top">
          <span className={voltageAge && styles.faded}>
            {ifKnown(voltage, (volts) => `${formatNumber(volts, 1)} V`) ?? UNKNOWN}
          </span>
        </Tooltip>
        {current !== null && (
          <Tooltip content={t(instruments.currentTooltip)} position="top">
            <span
              className={`scaled ${currentAge ? styles.faded : ''}`}
              style={{ ['--scale' as string]: current > 0 ? '#22c55e' : '#f97316' }}
            >
              {current > 0 && '+'}
              {formatNumber(current, 1)} A
            </span>
          </Tooltip>
        )}
      </div>
    </div>
  );
}

/**
 * Keeps drawn sizes inside their frames: 1.04 gives 1, and null gives 0. The percentage in the
 * text is not clamped, so that battery reads 104 % beside a full track.
 */
const clamped = (fraction: number | null) => Math.max(0, Math.min(1, fraction ?? 0));

/** A battery symbol that is filled to its charge, with a dot in the colour of the voltage. */
function BatteryIcon({ stateOfCharge, voltage }: Pick<BatteryReading, 'stateOfCharge' | 'voltage'>) {
  // An unknown charge is not low, and neither is exactly 0.2. The fill below is 14 units wide when
  // full, so a charge of 0.5 draws 7.
  const isLow = stateOfCharge !== null && stateOfCharge < 0.2;
  return (
    <svg width="24" height="12" className={isLow ? styles.lowBattery : undefined} aria-hidden="true">
      <rect className={styles.batteryBody} x="0.5" y="0.5" width="17" height="11" rx="2" />
      <rect
        x="2"
        y="2"
        width={14 * clamped(stateOfCharge)}
        height="8"
        fill={batterySocColor(stateOfCharge)}
      />
      <circle cx="21.5" cy="6" r="2.5" fill={batteryVoltageState(voltage)} />
    </svg>
  );
}
