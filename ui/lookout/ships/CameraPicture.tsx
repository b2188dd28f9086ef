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
/** One that hangs is asked for anew. */
const PATIENCE_MS = 5000;

/** What the camera sees now, with a frame round each ship. */
export function CameraPicture({ selected }: { selected: string | null }) {
  const t = useText();
  const endpoint = useDetectionProgram((s) => s.endpoint);
  const count = useShipDetections((s) => s.sight?.ships.length ?? 0);
  const [askedAt, setAskedAt] = useState(Date.now);
  const [isBroken, setBroken] = useState(true);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const askIn = (ms: number) => {
    clearTimeout(timer.current);
    timer.current = setTimeout(() => setAskedAt(Date.now()), ms);
  };
  // biome-ignore lint/correctness/useExhaustiveDependencies: for each picture that is asked for
  useEffect(() => {
    askIn(PATIENCE_MS);
    return () => clearTimeout(timer.current);
  }, [askedAt, selected]);
  const highlight = selected === null ? '' : `&highlight=${encodeURIComponent(selected)}`;
  const show = (isGood: boolean) => {
    setBroken(!isGood);
    askIn(FRAME_MS);
  };
  return (
    <div className={styles.picture} data-broken={isBroken || undefined}>
      <img
        alt={t(texts.picture)}
        src={`${endpoint}/frame?t=${askedAt}${highlight}`}
        onLoad={() => show(true)}
        onError={() => show(false)}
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

/** A still picture looks like an empty sea. One with frames is as old as the last search for ships. */
export function PictureAge({ hasFrames = true }) {
  const t = useText();
  const ageMs = useShipDetections(({ health }) => {
    const { blind, pictureAgeMs, searchedAgeMs } = health ?? {};
    return Math.max(pictureAgeMs ?? 0, hasFrames && !blind ? (searchedAgeMs ?? 0) : 0);
  });
  if (ageMs <= FRESH_MS) return null;
  return (
    <div className={styles.age}>
      <Age>{t(texts.pictureAge, { age: formatAge(ageMs) })}</Age>
    </div>
  );
}
