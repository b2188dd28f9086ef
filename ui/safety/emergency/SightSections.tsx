/*
 * Works out latitude or longitude from a sight that the sailor types in. The assumed place and the
 * current time come from useSightPlace, while each view keeps its own typed values in local state,
 * as null until there is something to calculate with. Results aren't stored: a render derives them
 * again from the typed values, so they follow both the typing and the clock. A null runs through
 * the calculation to the result row instead of becoming a zero. Signed degrees turn into
 * hemisphere letters just before display, with north and east positive.
 */
import { NumberInput } from '@mantine/core';
import { useState } from 'react';
import { utcText } from '../../../common/utcTime';
import { formatLetters, formatNumber } from '../../core/i18n/format';
import { useText } from '../../core/i18n/texts';
import { Figures } from '../../core/kit/Figures';
import { ChoiceChip, Notice } from '../../core/kit/signals';
import { Tabs } from '../../core/kit/Tabs';
import { sunPositionAt } from '../../geo/time/sun';
import styles from './emergency.module.css';
import { emergency as texts } from './emergencyTexts';
import { FigureToggle } from './FigureToggle';
import { NumberInputRow, ResultRow } from './rows';
import { useSightPlace } from './sightPlace';
import {
  isNearEquinox,
  lastTimeAt,
  latitudeFromDayLength,
  latitudeFromNoonAltitude,
  latitudePerMinute,
  longitudeFromNoonTime,
} from './sights';
import { localNoon } from './sunData';

/** "48.0° N" */
const coordinate = (degrees: number | null, letters: string) =>
  degrees === null
    ? null
    : `${formatNumber(Math.abs(degrees), 1)}° ${formatLetters(letters.charAt(degrees >= 0 ? 0 : 1))}`;

/**
 * These ids serve as tab ids, as the ends of the text keys `lat_…` and as the keys of the view
 * table in LatitudeSection. A new method needs an entry in all three places.
 */
const METHODS = ['noon', 'polaris', 'dayLength'] as const;
type Method = (typeof METHODS)[number];

/** The section "Latitude", by one of three methods: noon sun, Polaris, or the length of the day. */
export function LatitudeSection() {
  const t = useText();
  const [method, setMethod] = useState<Method>('noon');
  // The views are functions of the module, so their identity is stable and typing doesn't remount
  // them. Choosing another tab changes the component type: React then drops the old view with its
  // state, and a typed altitude is gone when the sailor comes back.
  const View = { noon: ByNoonSun, polaris: ByPolaris, dayLength: ByDayLength }[method];
  return (
    <>
      <FigureToggle section="lat" />
      <Tabs
        level="boxes"
        label={t(texts.latitude)}
        tabs={METHODS.map((id) => ({ id, label: t(texts[`lat_${id}`]) }))}
        selected={method}
        onSelect={setMethod}
      />
      <View />
    </>
  );
}

function Latitude({ value }: { value: number | null }) {
  const t = useText();
  return <Figures figures={[{ label: t(texts.calculatedLat), value: coordinate(value, 'NS') }]} />;
}

/** Latitude from the sun's altitude at noon. */
function ByNoonSun() {
  const t = useText();
  const { place, nowMs } = useSightPlace();
  const [altitude, setAltitude] = useState<number | null>(null);
  // Null means that the sailor hasn't chosen, and the side then follows the assumed place. After a
  // choice it no longer does.
  const [chosenSide, setSide] = useState<'N' | 'S' | null>(null);
  const noon = localNoon(place.lng, nowMs);
  // Taken at noon rather than now, because that is the moment of the sight. It also decides the
  // preselected side: with a declination of 20°, the noon sun stands in the south for a place at
  // 48° N and in the north for one at 10° N.
  const { declination } = sunPositionAt(place.lat, place.lng, noon);
  /** Whether the sun stands in the south or the north at noon. */
  const side = chosenSide ?? (place.lat >= declination ? 'S' : 'N');
  return (
    <>
      <p className={styles.soft}>{t(texts.noonHint, { time: utcText(noon).slice(11) })}</p>
      <NumberInputRow
        label={t(texts.noonAlt)}
        value={altitude}
        unit="°"
        min={0}
        max={90}
        step={0.5}
        onChange={setAltitude}
      />
      <div className={styles.line}>
        <span>{t(texts.hemisphere)}</span>
        {(['N', 'S'] as const).map((letter) => (
          <ChoiceChip key={letter} chosen={letter === side} onChoose={() => setSide(letter)}>
            {letter}
          </ChoiceChip>
        ))}
      </div>
      <ResultRow label={t(texts.declinationToday)} value={declination} unit="°" decimals={2} />
      <Latitude value={altitude === null ? null : latitudeFromNoonAltitude(altitude, noon, side === 'S')} />
    </>
  );
}

/** Latitude from the altitude of the Pole Star, which is about the same. */
function ByPolaris() {
  const t = useText();
  const [altitude, setAltitude] = useState<number | null>(null);
  // The altitude is used as the latitude without a correction. Zero gives no result, and since a
  // result is always positive, it is shown as north.
  return (
    <>
      <p className={styles.soft}>{t(texts.polarisHint)}</p>
      <NumberInputRow
        label={t(texts.polarisAlt)}
        value={altitude}
        unit="°"
        min={0}
        max={90}
        step={0.5}
        onChange={setAltitude}
      />
      <Latitude value={altitude !== null && altitude > 0 && altitude <= 90 ? altitude : null} />
      <p className={styles.soft}>{t(texts.polarisOff)}</p>
    </>
  );
}

/** Latitude from the time between sunrise and sunset. */
function ByDayLength() {
  const t = useText();
  const { place, nowMs } = useSightPlace();
  const [hours, setHours] = useState<number | null>(null);
  const noon = localNoon(place.lng, nowMs);
  // Null has two causes here: a clock field is still empty, or latitudeFromDayLength finds no
  // latitude for this length.
  const latitude = hours === null ? null : latitudeFromDayLength(hours, noon);
  // Around an equinox the day lasts about 12 hours at nearly all latitudes, so its length says
  // almost nothing about the latitude. The warning therefore replaces the result.
  return (
    <>
      <p className={styles.soft}>{t(texts.dayLengthHint)}</p>
      <ClockFields label={t(texts.observedDayLength)} unit="" onChange={setHours} />
      {isNearEquinox(noon) ? (
        <Notice signal="warn">{t(texts.equinox)}</Notice>
      ) : (
        <Latitude value={latitude} />
      )}
      {hours !== null && latitude !== null && (
        <p className={styles.soft}>
          {t(texts.latitudePerMinute, { degrees: formatNumber(latitudePerMinute(hours, noon), 1) })}
        </p>
      )}
    </>
  );
}

/** The section "Longitude", from the time at which the sun is highest. */
export function LongitudeSection() {
  const t = useText();
  const { nowMs } = useSightPlace();
  const [utcHours, setHours] = useState<number | null>(null);
  // The sailor types a time of day, but the equation of time depends on the date too, so the hours
  // are first turned into a full instant.
  const noon = utcHours === null ? null : lastTimeAt(utcHours, nowMs);
  const longitude = noon === null ? null : longitudeFromNoonTime(noon);
  // The Earth turns 15° an hour: with an equation of time of zero, a noon observed at 14:00 UTC
  // means 2 × 15 = 30° W. The equation of time doesn't depend on the position, so 0, 0 will do for
  // the place; until a time is typed, the row shows the value for now.
  return (
    <>
      <FigureToggle section="lng" />
      <p className={styles.soft}>{t(texts.longitudeHint)}</p>
      <ClockFields label={t(texts.lanObservedUTC)} unit="UTC" onChange={setHours} />
      <ResultRow
        label={t(texts.eotToday)}
        value={sunPositionAt(0, 0, noon ?? nowMs).eotMinutes}
        unit=" min"
      />
      <Figures figures={[{ label: t(texts.calculatedLng), value: coordinate(longitude, 'EW') }]} />
      <p className={styles.soft}>{t(texts.longitudePerMinute)}</p>
    </>
  );
}

interface ClockFieldsProps {
  label: string;
  /**
   * Shown behind the fields; empty for a duration, which has no time zone.
   */
  unit: string;
  /** Called with 6.5 for 6:30, and with null while one of the fields is empty. */
  onChange: (hours: number | null) => void;
}

/** Two fields for hours and minutes. */
function ClockFields({ label, unit, onChange }: ClockFieldsProps) {
  const t = useText();
  // Both halves are kept here because the parent receives just the combined number and couldn't
  // tell which field is empty.
  const [typed, setTyped] = useState<{ hours: number | null; minutes: number | null }>({
    hours: null,
    minutes: null,
  });
  const field = (key: 'hours' | 'minutes', max: number) => (
    <NumberInput
      className={styles.clock}
      aria-label={`${label}: ${t(texts[key])}`}
      placeholder="--"
      hideControls
      allowDecimal={false}
      clampBehavior="strict"
      min={0}
      max={max}
      value={typed[key] ?? ''}
      onChange={(value) => {
        // A cleared field reports an empty string, which Number would turn into 0, so it is caught
        // first and stored as null.
        const changed = { ...typed, [key]: value === '' ? null : Number(value) };
        // Read from the new object, not from `typed`, which keeps its old values until the next
        // render.
        const { hours, minutes } = changed;
        setTyped(changed);
        // 6 and 30 give 6 + 30 / 60 = 6.5. An empty minutes field isn't taken as zero: for a full
        // hour the sailor has to type the 0. The largest possible value is 23:59, or about 23.98.
        onChange(hours === null || minutes === null ? null : hours + minutes / 60);
      }}
    />
  );
  return (
    <div className={styles.line}>
      <span>{label}</span>
      {field('hours', 23)}:{field('minutes', 59)}
      {unit}
    </div>
  );
}
