import { useState } from 'react';
import { resolveAssetUrl } from './assetUrl';

interface AssetImageProps {
  path: string;
  alt: string;
  className?: string | undefined;
  onMissing: () => void;
}

/** A picture of this installation. One that its server lets the page read is kept for when there is no network. */
export function AssetImage({ path, alt, className, onMissing }: AssetImageProps) {
  const [unreadable, setUnreadable] = useState<string | null>(null);
  const isReadable = unreadable !== path;
  return (
    <img
      key={`${path} ${isReadable}`}
      className={className}
      src={resolveAssetUrl(path)}
      crossOrigin={isReadable ? 'anonymous' : undefined}
      alt={alt}
      onError={() => (isReadable ? setUnreadable(path) : onMissing())}
    />
  );
}
