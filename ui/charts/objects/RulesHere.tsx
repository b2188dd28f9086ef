import { Ban, Info, TriangleAlert } from 'lucide-react';
import { foldLongitude } from '../../../common/sphere';
import { type Text, useText } from '../../core/i18n/texts';
import { useWaterAnswer } from '../../core/map/pressedWater';
import { ENC_CLASS_NAMES } from '../enc/encNames';
import styles from './objects.module.css';
import { rules as texts } from './objectTexts';
import { type RegulatedPlace, rulesAt } from './rulesAt';
import { seasonText } from './season';
import { useChartObjects } from './useChartObjects';

/** Tells every rule that holds where the water is pressed. */
export function RulesHere() {
  const t = useText();
  const areas = useChartObjects((s) => s.objects.regulatedAreas);
  const cells = useChartObjects((s) => s.objects.cells);
  const unread = useChartObjects((s) => s.unread);
  useWaterAnswer(20, (at, told) => {
    const all = rulesAt(areas ?? [], cells ?? [], { ...at, lng: foldLongitude(at.lng) });
    const here = all.filter(({ id }) => !told.has(id));
    for (const { s57 } of all) told.add(s57);
    const lacks = unread.length > 0 ? texts.unread : !areas && texts.reading;
    if (here.length === 0 && !lacks) return null;
    return { title: t(texts.title), content: <Rules areas={here} lacks={lacks || null} /> };
  });
  return null;
}

function Rules({ areas, lacks }: { areas: readonly RegulatedPlace[]; lacks: Text | null }) {
  const t = useText();
  return (
    <section>
      <h4 className={styles.title}>{t(texts.title)}</h4>
      <ul className={styles.rules}>
        {areas.map((area) => (
          <Rule key={area.id} area={area} />
        ))}
      </ul>
      {lacks && <p className={styles.soft}>{t(lacks)}</p>}
    </section>
  );
}

function Rule({ area }: { area: RegulatedPlace }) {
  const t = useText();
  const { name, s57, labelEn, labelFr, restrictions = [], category, season, info } = area;
  const kind = t(ENC_CLASS_NAMES[s57] ?? [labelEn, labelFr]);
  const isBan = restrictions.some(([words]) => words.includes('prohibited'));
  const Icon = isBan ? Ban : restrictions.length > 0 ? TriangleAlert : Info;
  const about = [name && kind, category && t(category), season && seasonText(season)];
  return (
    <li data-ban={isBan || undefined}>
      <Icon size={16} aria-hidden />
      <div>
        {restrictions.length > 0 && <b>{restrictions.map((words) => t(words)).join(', ')}</b>}
        <div>{name || kind}</div>
        <div className={styles.soft}>{about.filter(Boolean).join(' · ')}</div>
        {info && <div className={styles.soft}>{info}</div>}
      </div>
    </li>
  );
}
