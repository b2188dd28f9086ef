/*
 * Lets the crew choose what drifts and which pattern to sail, and shows the resulting drift. The
 * category and the pattern live in the shared alarm state: they are read from there and changed
 * only through its setters, while the two number fields keep their raw input locally. A number
 * reaches the pattern only after `bounded` has limited it. The drift comes ready-made from
 * `useMobSearch`; here it supplies a new pattern's heading and the figures of the section below
 * the category.
 */
import { Button, NumberInput, Select } from '@mantine/core';
import { useState } from 'react';
import { formatBearing3 } from '../../core/i18n/format';
import { type Text, useText } from '../../core/i18n/texts';
import { Figures } from '../../core/kit/Figures';
import { ChoiceChip, Notice } from '../../core/kit/signals';
import { showPlace } from '../../core/session/useFlyTo';
import { formatShortDistance } from '../formats';
import { type DriftDatum, SAR_OBJECT_CATEGORIES, type SarObjectCategory } from './drift';
import styles from './mob.module.css';
import { bounded, LEGS, SEARCH_PATTERNS, type SearchPatternType, TRACK_SPACING_M } from './searchPatterns';
import { mobSearch } from './searchTexts';
import { setSARCategory, setSearchPattern, useManOverboard } from './useManOverboard';
import { useMobSearch } from './useMobSearch';

/** What may be drifting. "piw" is a person in the water, "pfd" a life jacket. */
const CATEGORY: Record<SarObjectCategory, Text> = {
  piwUnknown: mobSearch.sarPiwUnknown,
  piwVerticalPfd: mobSearch.sarPiwVerticalPfd,
  piwHorizontalNoPfd: mobSearch.sarPiwHorizontalNoPfd,
  liferaftEmpty: mobSearch.sarLiferaftEmpty,
  liferaftLoaded: mobSearch.sarLiferaftLoaded,
  skiff: mobSearch.sarSkiff,
};

/**
 * The `Record` type makes the compiler demand a text for each pattern type, so a new type can't
 * appear as a chip without a label.
 */
const PATTERN: Record<SearchPatternType, Text> = {
  expandingSquare: mobSearch.patternExpandingSquare,
  sectorSearch: mobSearch.patternSectorSearch,
  parallelTrack: mobSearch.patternParallelTrack,
};

/** The panel's search planner: what drifts, where it has drifted by now, and a search pattern to sail there. */
export function SearchPlanner() {
  const t = useText();
  // Undefined without an event. The select gets null instead, because Mantine takes undefined to
  // mean that the field manages its own value.
  const category = useManOverboard((s) => s.event?.sarCategory);
  const drift = useMobSearch()?.drift;
  const pattern = useManOverboard((s) => s.pattern);
  // May be a string, because Mantine's number field reports one while it is empty or half typed.
  // The raw value is kept so that typing isn't disturbed.
  const [spacing, setSpacing] = useState<number | string>(TRACK_SPACING_M.initial);
  const [legs, setLegs] = useState<number | string>(LEGS.initial);
  // Takes the drift's heading at this moment, or 0 (north) without a drift. Later changes of
  // spacing or legs copy that heading, even if the drift has turned meanwhile.
  const choose = (type: SearchPatternType) =>
    setSearchPattern({
      type,
      trackSpacingM: bounded(spacing, TRACK_SPACING_M),
      initialHeadingDeg: drift?.driftHeadingDeg ?? 0,
      legs: bounded(legs, LEGS),
    });
  // Before a pattern is chosen, only the field changes, and `choose` picks the value up later.
  // With a pattern, the spacing is replaced and its type, heading and legs stay.
  const changeSpacing = (value: number | string) => {
    setSpacing(value);
    if (pattern) setSearchPattern({ ...pattern, trackSpacingM: bounded(value, TRACK_SPACING_M) });
  };
  const changeLegs = (value: number | string) => {
    setLegs(value);
    if (pattern) setSearchPattern({ ...pattern, legs: bounded(value, LEGS) });
  };
  return (
    <div className={styles.planner}>
      <Select
        label={t(mobSearch.sarCategory)}
        allowDeselect={false}
        comboboxProps={{ zIndex: 'var(--layer-hints)' }} // above the alarm's panel
        data={SAR_OBJECT_CATEGORIES.map((value) => ({ value, label: t(CATEGORY[value]) }))}
        value={category ?? null}
        onChange={(value) => value && setSARCategory(value as SarObjectCategory)}
      />
      {drift && <Datum drift={drift} />}
      <div>
        <div>{t(mobSearch.searchPattern)}</div>
        <div className={styles.row}>
          {SEARCH_PATTERNS.map((type) => (
            <ChoiceChip key={type} chosen={type === pattern?.type} onChoose={() => choose(type)}>
              {t(PATTERN[type])}
            </ChoiceChip>
          ))}
        </div>
      </div>
      <div className={styles.row}>
        <NumberInput
          label={t(mobSearch.trackSpacingM)}
          {...limits(TRACK_SPACING_M)}
          value={spacing}
          onChange={changeSpacing}
        />
        <NumberInput label={t(mobSearch.legs)} {...limits(LEGS)} value={legs} onChange={changeLegs} />
      </div>
      {pattern && <Button onClick={() => setSearchPattern(null)}>{t(mobSearch.clearPattern)}</Button>}
    </div>
  );
}

/**
 * Picks the fields one by one, so that `initial` isn't passed on to the input. These limits don't
 * replace `bounded`: a number outside them can still be reported during typing.
 */
const limits = ({ min, max, step }: typeof LEGS) => ({ min, max, step, allowNegative: false });

/** The drift since the fall, the size of the search area, and what makes them uncertain. */
function Datum({ drift }: { drift: DriftDatum }) {
  const t = useText();
  const { datumLat, datumLng, semiMajorM, semiMinorM, uncertaintyM, unknownCurrentKn } = drift;
  // With neither wind nor current known, the computed drift is 0 m towards 0°. That would read as
  // "hasn't moved", so both figures get null instead. One known influence is enough to show them;
  // without wind, the label says that the distance is by current.
  const isKnown = drift.isWindKnown || unknownCurrentKn === 0;
  // The drift holds half-axes, but the full length and width are shown: 150 m and 100 m become 300
  // m and 200 m. The size along the drift comes first, even when it is the smaller one.
  const axes = [semiMajorM, semiMinorM].map((metres) => formatShortDistance(2 * metres));
  return (
    <section className={styles.planner} aria-label={t(mobSearch.driftDatum)}>
      <div className={styles.place}>
        {t(mobSearch.driftDatum)}
        <Button size="xs" onClick={() => showPlace(datumLat, datumLng)}>
          {t(mobSearch.goToDatum)}
        </Button>
      </div>
      <Figures
        figures={[
          {
            label: t(drift.isWindKnown ? mobSearch.driftDistance : mobSearch.driftByCurrent),
            value: isKnown ? formatShortDistance(drift.driftDistanceM) : null,
          },
          { label: t(mobSearch.driftHeading), value: isKnown ? formatBearing3(drift.driftHeadingDeg) : null },
        ]}
      />
      <Figures figures={[{ label: t(mobSearch.searchEllipse), value: axes.join(' × ') }]} />
      {uncertaintyM > 0 && (
        <Notice signal="warn">
          {t(mobSearch.markDoubtful, { doubt: formatShortDistance(uncertaintyM) })}
        </Notice>
      )}
      {!drift.isWindKnown && <Notice signal="warn">{t(mobSearch.windUnknown)}</Notice>}
      {unknownCurrentKn > 0 && (
        <Notice signal="warn">{t(mobSearch.currentUnknown, { knots: unknownCurrentKn })}</Notice>
      )}
    </section>
  );
}
