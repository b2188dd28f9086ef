/*
 * Lays out the popup section that both satellite layers share. The phase of `answer` picks what
 * stands below the title: a waiting note, the failure with its reason, the layer's own `nothing`
 * text, or the value as drawn by `children`. The place and the day of the picture follow in every
 * phase.
 */
import type { ReactNode } from 'react';
import type { LatLng } from '../../../common/sphere';
import { formatLatLng2 } from '../../core/i18n/format';
import { useContentLanguage } from '../../core/i18n/language';
import { type Text, useText } from '../../core/i18n/texts';
import { dayText } from '../../core/i18n/times';
import kit from '../../core/kit/kit.module.css';
import { Failed } from '../../core/kit/phases';
import type { Answer } from '../../core/net/answer';
import { fromSpace as texts } from './fromSpaceTexts';

interface ValueHereProps {
  title: Text;
  answer: Answer<number | null>;
  /** Shown where the service has no value. */
  nothing: Text;
  position: LatLng;
  day: string;
  /**
   * Called only for a ready answer whose value is not null, so it needs no check of its own. A
   * value of 0 does reach it.
   */
  children: (value: number) => ReactNode;
}

/** Popup section with the value at the clicked place, or the reason why there is none. */
export function ValueHere({ title, answer, nothing, position, day, children }: ValueHereProps) {
  const t = useText();
  const language = useContentLanguage();
  return (
    <>
      <b>{t(title)}</b>
      {answer.phase === 'loading' && <div className={kit.note}>{t(texts.waiting)}</div>}
      {answer.phase === 'failed' && <Failed isOffline={answer.isOffline} title={t(answer.reason)} />}
      {answer.phase === 'nothing' && <div>{t(nothing)}</div>}
      {answer.phase === 'ready' && answer.value !== null && <div>{children(answer.value)}</div>}
      <div className={kit.note}>
        {formatLatLng2(position.lat, position.lng)} ·{' '}
        {t(texts.ofDay, { day: dayText(Date.parse(day), language) })}
      </div>
    </>
  );
}
