import { useState } from 'react';
import { AssetImage } from '../../core/net/AssetImage';
import styles from './card.module.css';

/** A picture that this installation may have of a place. Without it there is nothing. */
export function AssetPicture({ path, name }: { path: string; name: string }) {
  const [isMissing, setIsMissing] = useState(false);
  if (isMissing) return null;
  return (
    <AssetImage className={styles.picture} path={path} alt={name} onMissing={() => setIsMissing(true)} />
  );
}
