/*
 * Draws the legend of the tidal-stream atlas and lets the sailor choose between a fixed hour from
 * high water and the time of the chart. The choice is kept in the `useAtlasHour` store: `hour` is
 * the fixed hour, or null to follow the chart, and `ofChart` is the port and hour that the atlas
 * layer works out and writes there. The slider and the chip change only `hour`, and the layer
 * reads it to draw its arrows. The hour labels made here also appear in the atlas's table and
 * tooltips.
 */
import { Slider } from '@mantine/core';
import { formatWithUnit } from '../../core/i18n/format';
import { type TextLookup, useText } from '../../core/i18n/texts';
import { UNKNOWN } from '../../core/kit/Figures';
import { ChoiceChip } from '../../core/kit/signals';
import legends from '../../core/map/legends/legends.module.css';
import { FilterLegend } from '../../core/map/places/FilterLegend';
import { c2dLegend as texts, tides } from '../oceanTexts';
import { STREAM_BANDS } from './atlas';
import { useAtlasHour, useC2dCurrentsFilter } from './useC2dCurrentsFilter';

/**
 * The key `current` is what the filter stores as visible. The legend below and the atlas layer
 * both ask for it by that name, so renaming it here alone would hide the slider and the arrows.
 */
const KINDS = { current: { label: texts.current, colour: '#60a5fa', sign: 'arrow' as const } };

/** "HW", "HW+3h", "HW-3h" */
export function atlasHourText(hour: number, t: TextLookup): string {
  // A plus sign is added by hand for hours after high water, while a negative number brings its
  // own minus: 3 gives "HW+3h" and -3 gives "HW-3h". At 0 the number is dropped.
  return `${t(texts.highWater)}${hour === 0 ? '' : `${hour > 0 ? '+' : ''}${formatWithUnit(hour, 'h')}`}`;
}

/** Legend of the tidal-stream atlas (which the code calls "C2d"): chooses the hour from high water, and explains the colours. */
export function C2dCurrentsLegend() {
  const t = useText();
  const filter = useC2dCurrentsFilter();
  // `ofChart` is null when no atlas point is in view or the hour at the nearest one's port isn't
  // known.
  const { hour: chosen, ofChart } = useAtlasHour();
  // `??` is needed because 0 is a valid choice, high water itself: with 0 chosen and 3 from the
  // chart, the legend must show 0.
  const hour = chosen ?? ofChart?.hour ?? null;
  // The slider's range of -6 to 6 matches the 13 hours of the atlas tables. With no known hour it
  // rests at 0 while the text above it shows the unknown sign. Moving it fixes an hour, and the
  // chip sets null to follow the chart again; the port is named only then, as a fixed hour applies
  // to all ports alike. Each band is labelled with its lower bound, taken from the band before it,
  // except the first: "< 0.5", "0.5", "1" and so on up to "5+ kts".
  return (
    <FilterLegend title={texts.title} kinds={KINDS} filter={filter} source={t(texts.source)}>
      {filter.visible.has('current') && (
        <div className={legends.setting}>
          <div className={legends.line}>
            {t(texts.hour)} <b>{hour === null ? UNKNOWN : atlasHourText(hour, t)}</b>
          </div>
          <Slider
            thumbLabel={t(texts.hour)}
            min={-6}
            max={6}
            step={1}
            label={null}
            value={hour ?? 0}
            onChange={(next) => useAtlasHour.setState({ hour: next })}
          />
          <div className={legends.scaleNames}>
            <span>-6h</span>
            <span>{t(texts.highWater)}</span>
            <span>+6h</span>
          </div>
          <div className={legends.line}>
            <ChoiceChip chosen={chosen === null} onChoose={() => useAtlasHour.setState({ hour: null })}>
              {t(tides.chartTime)}
            </ChoiceChip>
            {chosen === null && ofChart?.port}
          </div>
        </div>
      )}
      <div className={legends.bands}>
        {STREAM_BANDS.map(({ below, colour }, i) => (
          <span key={colour} style={{ borderColor: colour }}>
            {i === 0 ? `< ${below}` : (STREAM_BANDS[i - 1]?.below ?? '')}
            {below === Number.POSITIVE_INFINITY && '+ kts'}
          </span>
        ))}
      </div>
    </FilterLegend>
  );
}
