import { Ban, Info, TriangleAlert } from 'lucide-react';
import { foldLongitude, type LatLng } from '../../../common/sphere';
import { useText } from '../../core/i18n/texts';
import kit from '../../core/kit/kit.module.css';
import { useFolded } from '../../core/kit/useFolded';
import { RULES_ORDER, useWaterSection } from '../../core/map/waterPopup';
import { ENC_CLASS_NAMES } from '../enc/encNames';
import styles from './objects.module.css';
import { rules as texts } from './objectTexts';
import { type RegulatedPlace, rulesAt } from './rulesAt';
import { seasonText } from './season';
import { useChartObjects } from './useChartObjects';

/** Adds the rules at a position to the popup of a press on the water. */
export function RulesInPopup() {
  const t = useText();
  useWaterSection(RULES_ORDER, (position, shownIdsAndClasses) => {
    const { areas, incomplete } = rulesIn(useChartObjects.getState(), position);
    // If there are several areas, all are listed: a card farther up shows only one of them at a time.
    const idsToSkip = areas.length > 1 ? NONE : new Set(shownIdsAndClasses);
    // The popup sections below leave out areas of these classes.
    for (const { s57 } of areas) shownIdsAndClasses.add(s57);
    if (!incomplete && areas.every(({ id }) => idsToSkip.has(id))) return null;
    return { title: t(texts.title), content: <Rules position={position} idsToSkip={idsToSkip} /> };
  });
  return null;
}

const NONE: ReadonlySet<string> = new Set();

type ChartObjectsState = ReturnType<typeof useChartObjects.getState>;

/** Returns the areas with rules at a position, and a note if charts are still being read or couldn't be read. */
function rulesIn({ objects: { regulatedAreas, cells }, unread }: ChartObjectsState, position: LatLng) {
  const incomplete = unread.length > 0 ? texts.unread : !regulatedAreas && texts.reading;
  return {
    areas: rulesAt(regulatedAreas ?? [], cells ?? [], { ...position, lng: foldLongitude(position.lng) }),
    incomplete: incomplete || null,
  };
}

/** The list of rules, updated while charts are still being read. */
function Rules({ position, idsToSkip }: { position: LatLng; idsToSkip: ReadonlySet<string> }) {
  const t = useText();
  const { areas, incomplete } = rulesIn(useChartObjects(), position);
  const listed = areas.filter(({ id }) => !idsToSkip.has(id));
  const alwaysShown = Math.max(1, listed.filter(isBan).length);
  const { rows, button } = useFolded(
    listed,
    (a, b) => Number(isBan(b)) - Number(isBan(a)),
    alwaysShown,
    alwaysShown,
  );
  return (
    <section>
      <h4 className={styles.title}>{t(texts.title)}</h4>
      <ul className={styles.rules}>
        {rows.map((area) => (
          <Rule key={area.id} area={area} />
        ))}
      </ul>
      {button}
      {incomplete && <p className={kit.note}>{t(incomplete)}</p>}
    </section>
  );
}

const isBan = ({ restrictions = [] }: RegulatedPlace) =>
  restrictions.some(([english]) => english.includes('prohibited'));

function Rule({ area }: { area: RegulatedPlace }) {
  const t = useText();
  const { name, s57, labelEn, labelFr, restrictions = [], category, season, info } = area;
  const kind = t(ENC_CLASS_NAMES[s57] ?? [labelEn, labelFr]);
  const isForbidding = isBan(area);
  const Icon = isForbidding ? Ban : restrictions.length > 0 ? TriangleAlert : Info;
  const details = [name && kind, category && t(category), season && seasonText(season)];
  return (
    <li data-ban={isForbidding || undefined}>
      <Icon size={16} aria-hidden />
      <div>
        {restrictions.length > 0 && <b>{restrictions.map((restriction) => t(restriction)).join(', ')}</b>}
        <div>{name || kind}</div>
        <div className={kit.note}>{details.filter(Boolean).join(' · ')}</div>
        {info && <div className={kit.note}>{info}</div>}
      </div>
    </li>
  );
}
