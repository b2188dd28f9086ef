import { useState } from 'react';
import { resolveAssetUrl } from '../../core/net/assetUrl';
import styles from './card.module.css';

/** A picture that this installation may have of a place. Without it there is nothing. */
export function AssetPicture({ path, name }: { path: string; name: string }) {
  const [isMissing, setIsMissing] = useState(false);
  if (isMissing) return null;
  return (
    <img
      className={styles.picture}
      src={resolveAssetUrl(path)}
      alt={name}
      onError={() => setIsMissing(true)}
    />
  );
}
