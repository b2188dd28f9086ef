import { useState } from 'react';
import { resolveAssetUrl } from './assetUrl';

interface AssetImageProps {
  path: string;
  alt: string;
  className?: string | undefined;
  onMissing: () => void;
}

/**
 * An image from the installation's asset server. It is requested with CORS first, since only such an image is cached for
 * offline use. If that fails, it is requested again without CORS.
 */
export function AssetImage({ path, alt, className, onMissing }: AssetImageProps) {
  const [pathWithoutCors, setPathWithoutCors] = useState<string | null>(null);
  const usesCors = pathWithoutCors !== path;
  return (
    <img
      key={`${path} ${usesCors}`}
      className={className}
      src={resolveAssetUrl(path)}
      crossOrigin={usesCors ? 'anonymous' : undefined}
      alt={alt}
      onError={() => (usesCors ? setPathWithoutCors(path) : onMissing())}
    />
  );
}
