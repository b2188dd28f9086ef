import { Button } from '@mantine/core';
import { Locate } from 'lucide-react';
import type { ReactNode } from 'react';
import type { CardPlace } from '../../core/feature';
import { useText } from '../../core/i18n/texts';
import { BrowsedPage } from '../../core/kit/BrowsedPage';
import { Section } from '../../core/kit/Panel';
import { Chip } from '../../core/kit/signals';
import { FirstAboutPlace } from '../../core/map/places/AboutPlace';
import { AddToRoute } from '../../core/map/places/PlaceCard';
import type { Place, PlaceKind, PlaceKinds } from '../../core/map/places/place';
import { browser as texts } from '../harbourTexts';
import styles from './browse.module.css';
import { flyToPlace, PlaceRow } from './PlaceRow';
import { neighboursOf } from './placeOrders';

interface PlacePageProps<T extends Place> {
  place: Place;
  /** The same place as other features see it; null for a danger. */
  cardPlace: CardPlace | null;
  /** All places of the list, for the section "Nearby". */
  places: readonly T[];
  kinds: PlaceKinds;
  /** Switch key of the chart layer that draws the place. */
  layer: string;
  onBack: () => void;
  onOpen: (id: string) => void;
  addToRoute: () => void;
  /** The place's card. */
  children: ReactNode;
}

/** The page of one place. Replaces the list that it was opened from. */
export function PlacePage<T extends Place>(page: PlacePageProps<T>) {
  const { place, cardPlace, places, kinds, layer, onBack, onOpen, addToRoute, children } = page;
  const t = useText();
  const kind: PlaceKind | undefined = kinds[place.kind];
  const label = kind ? t(kind.label) : place.kind;
  const neighbours = neighboursOf(place, places);
  return (
    <BrowsedPage name={place.name || label} note={<Chip>{label}</Chip>} onBack={onBack}>
      {cardPlace && <FirstAboutPlace place={cardPlace} />}
      <div className={styles.pair}>
        <Button leftSection={<Locate size={16} aria-hidden />} onClick={() => flyToPlace(place, layer)}>
          {t(texts.showOnChart)}
        </Button>
        {!place.isDanger && <AddToRoute onAdd={addToRoute} />}
      </div>
      {children}
      {neighbours.length > 0 && (
        <Section title={t(texts.nearby)}>
          {neighbours.map((neighbour) => (
            <PlaceRow
              key={neighbour.id}
              place={neighbour}
              kind={kinds[neighbour.kind]}
              layer={layer}
              from={place}
              onOpen={() => onOpen(neighbour.id)}
            />
          ))}
        </Section>
      )}
    </BrowsedPage>
  );
}
