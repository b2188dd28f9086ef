import { useEffect, useRef, useState } from 'react';
import { FRESH_MS } from '../../../common/shipDetection';
import { formatAge } from '../../core/i18n/durations';
import { useText } from '../../core/i18n/texts';
import { Age } from '../../core/kit/phases';
import { Chip } from '../../core/kit/signals';
import { useDetectionProgram } from '../camera/detectionProgram';
import styles from '../lookout.module.css';
import { shipDetection as texts } from '../lookoutTexts';
import { useShipDetections } from './useShipDetections';

const FRAME_MS = 500;
/** Time after which an image that hasn't loaded is requested again. */
const TIMEOUT_MS = 5000;

/** The camera's image with a frame round each ship, refreshed twice a second. Hidden while none can be loaded. */
export function CameraPicture({ selected }: { selected: string | null }) {
  const t = useText();
  const endpoint = useDetectionProgram((s) => s.endpoint);
  const count = useShipDetections((s) => s.sight?.ships.length ?? 0);
  const [requestedAt, setRequestedAt] = useState(Date.now);
  const [isBroken, setBroken] = useState(true);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const requestIn = (ms: number) => {
    clearTimeout(timer.current);
    timer.current = setTimeout(() => setRequestedAt(Date.now()), ms);
  };
  // biome-ignore lint/correctness/useExhaustiveDependencies: the timeout starts with each request
  useEffect(() => {
    requestIn(TIMEOUT_MS);
    return () => clearTimeout(timer.current);
  }, [requestedAt, selected]);
  const highlight = selected === null ? '' : `&highlight=${encodeURIComponent(selected)}`;
  const finish = (isLoaded: boolean) => {
    setBroken(!isLoaded);
    requestIn(FRAME_MS);
  };
  return (
    <div className={styles.picture} data-broken={isBroken || undefined}>
      <img
        alt={t(texts.picture)}
        src={`${endpoint}/frame?t=${requestedAt}${highlight}`}
        onLoad={() => finish(true)}
        onError={() => finish(false)}
      />
      <PictureAge />
      {count > 0 && (
        <div className={styles.count}>
          <Chip>{t(texts.targets, { count })}</Chip>
        </div>
      )}
    </div>
  );
}

/**
 * Shows the age of an outdated image, so that it isn't mistaken for a live one. An image with frames around ships is as old as
 * the last search for ships.
 */
export function PictureAge({ hasFrames = true }) {
  const t = useText();
  const ageMs = useShipDetections(({ health }) => {
    const { blind: blindReason, pictureAgeMs, searchedAgeMs } = health ?? {};
    return Math.max(pictureAgeMs ?? 0, hasFrames && !blindReason ? (searchedAgeMs ?? 0) : 0);
  });
  if (ageMs <= FRESH_MS) return null;
  return (
    <div className={styles.age}>
      <Age>{t(texts.pictureAge, { age: formatAge(ageMs) })}</Age>
    </div>
  );
}
