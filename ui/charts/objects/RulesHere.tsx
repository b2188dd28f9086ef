/*
 * Answers a press on the water with the rules of the charted areas at that position. `RulesHere`
 * draws nothing itself: it registers a callback that decides whether there is something to tell
 * and marks the areas' classes as told. `Rules` then works out the same answer again from the live
 * store, so the list grows as charts are read.
 */
import { Ban, Info, TriangleAlert } from 'lucide-react';
import { foldLongitude, type LatLng } from '../../../common/sphere';
import { useText } from '../../core/i18n/texts';
import kit from '../../core/kit/kit.module.css';
import { RULES_ORDER, useWaterAnswer } from '../../core/map/pressedWater';
import { ENC_CLASS_NAMES } from '../enc/encNames';
import styles from './objects.module.css';
import { rules as texts } from './objectTexts';
import { type RegulatedPlace, rulesAt } from './rulesAt';
import { seasonText } from './season';
import { useChartObjects } from './useChartObjects';

/** Tells every rule that holds where the water is pressed. */
export function RulesHere() {
  const t = useText();
  useWaterAnswer(RULES_ORDER, (at, told) => {
    const { areas, lacks } = rulesNow(useChartObjects.getState(), at);
    // Copied before the next line adds to `told`, so that `known` keeps only what stood above this
    // section.
    const known = areas.length > 1 ? NONE : new Set(told); // a card above shows one of several at a time
    for (const { s57 } of areas) told.add(s57);
    // With no areas, `every` is true, so nothing is shown unless charts are unread or still being
    // read. With several areas `known` is empty, so the section is shown.
    if (!lacks && areas.every(({ id }) => known.has(id))) return null;
    return { title: t(texts.title), content: <Rules at={at} known={known} /> };
  });
  return null;
}

const NONE: ReadonlySet<string> = new Set();

type ChartObjectsState = ReturnType<typeof useChartObjects.getState>;

/**
 * Used with both a snapshot and the subscribed state, so the callback and the list apply the same
 * logic. The longitude is folded before the lookup.
 */
function rulesNow({ objects: { regulatedAreas, cells }, unread }: ChartObjectsState, at: LatLng) {
  // Unread charts take precedence over the note on reading. Missing `regulatedAreas` means still
  // reading, whereas an empty list counts as read.
  const lacks = unread.length > 0 ? texts.unread : !regulatedAreas && texts.reading;
  return {
    areas: rulesAt(regulatedAreas ?? [], cells ?? [], { ...at, lng: foldLongitude(at.lng) }),
    lacks: lacks || null,
  };
}

/** Goes on telling while charts are still being read. `known` has the ids of areas that stand above. */
function Rules({ at, known }: { at: LatLng; known: ReadonlySet<string> }) {
  const t = useText();
  // Subscribes to the store, while `known` stays as it was at the press. Areas that arrive later
  // are therefore added unless their ids are in it.
  const { areas, lacks } = rulesNow(useChartObjects(), at);
  return (
    <section>
      <h4 className={styles.title}>{t(texts.title)}</h4>
      <ul className={styles.rules}>
        {areas
          .filter(({ id }) => !known.has(id))
          .map((area) => (
            <Rule key={area.id} area={area} />
          ))}
      </ul>
      {lacks && <p className={kit.note}>{t(lacks)}</p>}
    </section>
  );
}

function Rule({ area }: { area: RegulatedPlace }) {
  const t = useText();
  const { name, s57, labelEn, labelFr, restrictions = [], category, season, info } = area;
  const kind = t(ENC_CLASS_NAMES[s57] ?? [labelEn, labelFr]);
  // Looks at the first text of each pair, whatever language is shown. The ban icon therefore
  // depends on the word "prohibited" staying in those texts.
  const isBan = restrictions.some(([words]) => words.includes('prohibited'));
  const Icon = isBan ? Ban : restrictions.length > 0 ? TriangleAlert : Info;
  // The kind is listed here only if a name takes the main line. Without a name the kind stands
  // there itself, and would otherwise appear twice.
  const about = [name && kind, category && t(category), season && seasonText(season)];
  // `undefined` leaves the attribute out. React would write a plain false as `data-ban="false"`,
  // which a selector for `[data-ban]` still matches.
  return (
    <li data-ban={isBan || undefined}>
      <Icon size={16} aria-hidden />
      <div>
        {restrictions.length > 0 && <b>{restrictions.map((words) => t(words)).join(', ')}</b>}
        <div>{name || kind}</div>
        <div className={kit.note}>{about.filter(Boolean).join(' · ')}</div>
        {info && <div className={kit.note}>{info}</div>}
      </div>
    </li>
  );
}
