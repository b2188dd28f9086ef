import { ActionIcon, Button } from '@mantine/core';
import { Check, ChevronRight, Plus } from 'lucide-react';
import { type CSSProperties, Fragment, useState } from 'react';
import { useText } from '../../i18n/texts';
import { mapTools as texts } from '../mapTexts';
import { UNKNOWN_COLOUR } from './place';
import styles from './places.module.css';
import type { PlaceEntry } from './sharedChart';

interface PlaceCardProps {
  /** All places at the point that was clicked. */
  places: readonly PlaceEntry[];
  onClose: () => void;
}

/** The content of a place's popup. If there are several places at one point, a button switches between them. */
export function PlaceCard({ places, onClose }: PlaceCardProps) {
  const t = useText();
  const [index, setIndex] = useState(0);
  const place = places[index % places.length];
  if (!place) return null;
  const { id, name, addToRoute, about } = place;
  const { label, colour = UNKNOWN_COLOUR } = place.kind ?? {};
  return (
    <div className={styles.card}>
      <header>
        <b className="scaled" style={{ '--scale': colour } as CSSProperties}>
          {name || (label && t(label))}
        </b>
        {name && label && <span className={styles.soft}> · {t(label)}</span>}
      </header>
      {places.length > 1 && (
        <div className={styles.more}>
          {t(texts.placesHere, { n: (index % places.length) + 1, count: places.length })}
          <ActionIcon size={28} aria-label={t(texts.nextHere)} onClick={() => setIndex(index + 1)}>
            <ChevronRight size={16} />
          </ActionIcon>
        </div>
      )}
      <Fragment key={`about ${id}`}>{about(onClose)}</Fragment>
      {addToRoute && <AddToRoute key={`add ${id}`} onAdd={addToRoute} />}
    </div>
  );
}

/** A button that adds a place to the route, and then says that it was added. */
export function AddToRoute({ onAdd }: { onAdd: () => void }) {
  const t = useText();
  const [added, setAdded] = useState(false);
  const Icon = added ? Check : Plus;
  return (
    <Button
      fullWidth
      className={styles.main}
      color={added ? 'green' : undefined}
      variant={added ? 'light' : 'default'}
      leftSection={<Icon size={16} aria-hidden />}
      onClick={() => {
        onAdd();
        setAdded(true);
      }}
    >
      {t(added ? texts.addedToRoute : texts.addToRoute)}
    </Button>
  );
}
