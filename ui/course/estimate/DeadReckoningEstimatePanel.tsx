/*
 * Shows the controls and the outcome of the estimated track. Inputs write to the store
 * `useEstimateChoices`; `useEstimate` reads the same store, computes the track again, and the new
 * result comes back here through a render. While an input is missing, a hint takes the place of
 * `Result`, so the heading and horizon fields appear only once a start point, a polar and some
 * wind are there. The chart layer reads the same store and hook, so panel and chart follow the
 * same choices.
 */
import { Button, NumberInput, Stack, Text } from '@mantine/core';
import { normalizeAngle360 } from '../../../common/angles';
import { formatDate, formatNumber } from '../../core/i18n/format';
import { useText } from '../../core/i18n/texts';
import { Figures } from '../../core/kit/Figures';
import { Empty } from '../../core/kit/phases';
import { ChoiceChip, Notice } from '../../core/kit/signals';
import { gribEstimate as texts } from '../courseTexts';
import { type Estimate, useDestination, useEstimate, useEstimateChoices } from './useEstimate';

/**
 * Zustand merges the object given to `setState` into the state, so `set({ mode: 'fixed' })` keeps
 * the start, heading and hours.
 */
const set = useEstimateChoices.setState;

/**
 * The keys are the non-null values of `Estimate['missing']`, and a new value there needs an entry
 * here. `useEstimate` tests start, polar and wind in that order and reports the first one missing,
 * so the sailor sees one hint at a time.
 */
const MISSING = { start: texts.clickStart, polar: texts.noPolar, wind: texts.noWind };

/**
 * The panel "GRIB estimate": heading and duration of the estimated track, its distance and arrival. Without a GRIB file the track
 * is estimated in the wind measured now.
 */
export function DeadReckoningEstimatePanel() {
  const t = useText();
  const { start, mode } = useEstimateChoices();
  const destination = useDestination();
  // The stored mode can still be "chase" after the route has lost its destination. `useEstimate`
  // then falls back to the fixed heading, and this condition has to agree with it, or the panel
  // would hide the heading that is in use.
  const isChase = mode === 'chase' && destination !== null;
  const estimate = useEstimate();
  return (
    <Stack gap="sm">
      <div style={{ display: 'flex', gap: 4 }}>
        <ChoiceChip chosen={!isChase} onChoose={() => set({ mode: 'fixed' })}>
          {t(texts.modeFixed)}
        </ChoiceChip>
        <ChoiceChip chosen={isChase} disabled={!destination} onChoose={() => set({ mode: 'chase' })}>
          {t(texts.modeChase)}
        </ChoiceChip>
      </div>
      {!destination && (
        <Text size="sm" c="dimmed">
          {t(texts.chaseNeedsRoute)}
        </Text>
      )}
      {estimate.missing ? (
        <Empty>{t(MISSING[estimate.missing])}</Empty>
      ) : (
        <Result estimate={estimate} isChase={isChase} />
      )}
      {start && <Button onClick={() => set({ start: null })}>{t(texts.clear)}</Button>}
    </Stack>
  );
}

function Result({ estimate: { result, usesFile }, isChase }: { estimate: Estimate; isChase: boolean }) {
  const t = useText();
  const { heading, hours } = useEstimateChoices();
  // Undefined if the wind is unknown at the start already, because the track then has no points.
  // Distance and time are null in that case, and the notice uses `windNever`.
  const last = result?.points.at(-1);
  // The empty string needs its own test because `Number('')` is 0: without it, clearing the field
  // would set the heading to 0. Null tells the callers to leave the stored value as it is.
  const numberOrNull = (typed: string | number) =>
    Number.isFinite(Number(typed)) && typed !== '' ? Number(typed) : null;
  /** The track ends before the destination. The time of its end is then labelled "Reached". */
  const isShort = isChase && result !== null && !result.arrived;
  const time = { weekday: 'short', hour: '2-digit', minute: '2-digit', timeZone: 'UTC' } as const;
  return (
    <>
      {isChase ? (
        <Text size="sm">
          {t(texts.steering)} → {t(texts.destination)}
        </Text>
      ) : (
        <NumberInput
          label={t(texts.heading)}
          value={heading}
          onChange={(value) => {
            const degrees = numberOrNull(value);
            // Rounding comes before the wrap: 359.6 becomes 360 first and is then normalized,
            // whereas the other order could store 360.
            if (degrees !== null) set({ heading: normalizeAngle360(Math.round(degrees)) });
          }}
        />
      )}
      <NumberInput
        label={t(texts.horizon)}
        value={hours}
        clampBehavior="blur"
        min={1}
        max={240}
        onChange={(value) => {
          const horizon = numberOrNull(value);
          // With `clampBehavior="blur"` the field reports values outside its limits during typing,
          // so the limits are applied here too: 500 is stored as 240. That caps the track at 481
          // points, one per half hour plus the start. Fractions are kept here, and
          // `projectDeadReckoning` rounds them to whole steps.
          if (horizon !== null) set({ hours: Math.max(1, Math.min(240, horizon)) });
        }}
      />
      <Figures
        figures={[
          { label: t(texts.distance), value: last ? formatNumber(last.cumDistNm, 1) : null, unit: 'NM' },
          {
            label: `${t(!isChase ? texts.eta : isShort ? texts.reached : texts.arrival)}, UTC`,
            value: last ? formatDate(last.timeMs, time) : null,
          },
        ]}
      />
      {result?.endsWithoutWind && (
        <Notice signal="warn">
          {t(last ? texts.windEnds : texts.windNever, { hours: formatNumber(last?.hoursFromStart ?? 0) })}
        </Notice>
      )}
      {isShort && result?.remainingNm !== null && (
        <Notice signal="warn">
          {t(texts.notReached, { h: last?.hoursFromStart ?? 0, nm: Math.round(result?.remainingNm ?? 0) })}
        </Notice>
      )}
      <Text size="sm" c="dimmed">
        {t(usesFile ? texts.sourceGrib : texts.sourceStatic)}
      </Text>
    </>
  );
}
