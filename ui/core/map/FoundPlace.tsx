import { Plus } from 'lucide-react';
import { useText } from '../i18n/texts';
import { IconButton } from '../kit/IconButton';
import kit from '../kit/kit.module.css';
import { Card } from '../kit/lists';
import { mapTools as texts } from './mapTexts';
import styles from './tools.module.css';

interface FoundPlaceProps {
  name: string;
  about: string;
  onChoose: () => void;
  /** Appends it to the route. Without it there is no button for that. */
  onAdd?: (() => void) | undefined;
}

/** A result of a search for places. */
export function FoundPlace({ name, about, onChoose, onAdd }: FoundPlaceProps) {
  const t = useText();
  return (
    <div className={styles.found}>
      <Card onChoose={onChoose}>
        {name}
        {about && <div className={kit.note}>{about}</div>}
      </Card>
      {onAdd && (
        <span data-beside>
          <IconButton icon={Plus} size={36} label={t(texts.addNamed, { name })} onClick={onAdd} />
        </span>
      )}
    </div>
  );
}
