import { useState } from 'react';
import { AssetImage } from '../../core/net/AssetImage';
import styles from './card.module.css';

/** A place's picture from the installation's own files. Renders nothing when the file is missing. */
export function AssetPicture({ path, name }: { path: string; name: string }) {
  const [isMissing, setIsMissing] = useState(false);
  if (isMissing) return null;
  return (
    <AssetImage className={styles.picture} path={path} alt={name} onMissing={() => setIsMissing(true)} />
  );
}
