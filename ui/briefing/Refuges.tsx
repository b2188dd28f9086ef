import { Anchor, ArrowUp, Ship } from 'lucide-react';
import { formatNumber } from '../core/i18n/format';
import { useText } from '../core/i18n/texts';
import kit from '../core/kit/kit.module.css';
import { Section } from '../core/kit/Panel';
import { Empty, Waiting } from '../core/kit/phases';
import { showPlace } from '../core/session/useFlyTo';
import { place } from '../harbours/harbourTexts';
import type { HarbourNearWay } from '../harbours/nearWay/harboursNearWay';
import { passageStart } from '../routing/passage/startTexts';
import styles from './briefing.module.css';
import { refugeTexts as texts } from './briefingTexts';
import type { Refuges } from './useBriefing';

const REFUGE_POI_ICONS = { port: Ship, marina: Anchor, anchorage: Anchor };

/** Lists the harbours and anchorages near the route where the boat can seek refuge, leg by leg. */
export function RefugePointsSection({ refuges }: { refuges: Refuges }) {
  const t = useText();
  const { harbours, squaresRead, squaresTotal, isAsking, failure, isExpected } = refuges;
  const progress = { known: squaresRead, squares: squaresTotal };
  const legs = [...new Set(harbours?.map(({ legIndex }) => legIndex))];
  return (
    <Section title={t(texts.title)} note={t(texts.fromRoute)}>
      {isExpected && <p className={kit.note}>{t(passageStart.fromPlan)}</p>}
      {!harbours && <Waiting>{t(texts.searching)}</Waiting>}
      {harbours?.length === 0 && !isAsking && <Empty>{t(texts.none)}</Empty>}
      {legs.map((legIndex) => (
        <div key={legIndex}>
          {legs.length > 1 && <p className={styles.legName}>{t(texts.leg, { n: legIndex + 1 })}</p>}
          {harbours
            ?.filter((refuge) => refuge.legIndex === legIndex)
            .map((refuge) => (
              <Refuge key={refuge.id} refuge={refuge} />
            ))}
        </div>
      ))}
      {harbours && isAsking && squaresRead < squaresTotal && (
        <p role="status" className={kit.note}>
          {t(texts.asking, progress)}
        </p>
      )}
      {failure && <p className={kit.note}>{t(texts.lacking, { ...progress, reason: failure })}</p>}
      {harbours && harbours.length > 0 && <p className={kit.note}>{t(texts.more)}</p>}
    </Section>
  );
}

function Refuge({ refuge }: { refuge: HarbourNearWay }) {
  const t = useText();
  const { name, kind, lat, lng, offNm, bearing, isApproximate, hasBar } = refuge;
  const Icon = REFUGE_POI_ICONS[kind];
  return (
    <button
      type="button"
      className={styles.refuge}
      title={t(texts.show, { name })}
      onClick={() => showPlace(lat, lng)}
    >
      <Icon size={16} aria-hidden />
      <span>
        {name} {isApproximate && <span className={kit.note}>{t(texts.approximate)}</span>}
        {hasBar && <div className={kit.note}>{t(place.breaks)}</div>}
      </span>
      <span>{formatNumber(offNm, 1)} NM</span>
      <ArrowUp size={16} role="img" aria-label={`${bearing}°`} style={{ rotate: `${bearing}deg` }} />
    </button>
  );
}
