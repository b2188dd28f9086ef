/*
 * Shows the harbours it is given in the order they come, five at first and up to thirty once
 * unfolded. Whether the list is unfolded is the only state, and it is kept per mounted component.
 * The button that flips it is built first and handed to the section as its note.
 */
import { ChevronDown, ChevronUp } from 'lucide-react';
import { type CSSProperties, useState } from 'react';
import { formatNumber } from '../../core/i18n/format';
import { useText } from '../../core/i18n/texts';
import { IconButton } from '../../core/kit/IconButton';
import kit from '../../core/kit/kit.module.css';
import { Row } from '../../core/kit/lists';
import { Section } from '../../core/kit/Panel';
import { common } from '../../core/kit/texts';
import { zoneIntel as texts } from '../../geo/climate/texts';
import type { NearbyPoi } from '../../harbours/pilot/nearbyPois';
import { POI_KINDS } from '../../harbours/pilot/poiKinds';

const FOLDED_COUNT = 5;
/**
 * The title still gets the full count: of 40 entries the unfolded list shows 30, while `count` is
 * 40.
 */
const UNFOLDED_COUNT = 30;

/** List of harbours near a zone, the nearest first. */
export function ZoneNearbyPois({ entries }: { entries: readonly NearbyPoi[] }) {
  const t = useText();
  const [isUnfolded, setIsUnfolded] = useState(false);
  // Stands after the hooks, since React needs the same hooks in the same order on each render,
  // also when the list becomes empty.
  if (entries.length === 0) return null;
  const foldButton = (
    <IconButton
      icon={isUnfolded ? ChevronUp : ChevronDown}
      label={t(isUnfolded ? common.fold : common.unfold)}
      aria-expanded={isUnfolded}
      onClick={() => setIsUnfolded(!isUnfolded)}
    />
  );
  return (
    <Section
      title={t(texts.nearbyPOIs, { count: entries.length })}
      note={entries.length > FOLDED_COUNT && foldButton}
    >
      {entries
        .slice(0, isUnfolded ? UNFOLDED_COUNT : FOLDED_COUNT)
        .map(({ poi: { id, name, type }, distanceNm }) => {
          const { icon: Icon, colour, label } = POI_KINDS[type];
          return (
            <Row key={id} actions={`${formatNumber(distanceNm, 1)} NM`}>
              <Icon
                size={16}
                className="scaled"
                style={{ '--scale': colour, verticalAlign: 'text-bottom' } as CSSProperties}
                aria-label={t(label)}
              />{' '}
              {name}
            </Row>
          );
        })}
      <div className={kit.soft}>{t(texts.notAllPOIs)}</div>
    </Section>
  );
}
