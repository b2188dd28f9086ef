import { Button } from '@mantine/core';
import { useEffect, useState } from 'react';
import { asyncEffect } from '../../core/asyncEffect';
import { useText } from '../../core/i18n/texts';
import { Notice } from '../../core/kit/signals';
import { useJudgedPassage, usePassageJudging } from '../passage/useJudgedPassage';
import { usePassageInput } from '../passage/usePassage';
import { departures as texts, verdicts } from '../texts';
import type { ShownDeparture } from './comparedDepartures';
import { formatUtcSlotLabel } from './departureTimes';
import { findLaterDeparture } from './laterDeparture';
import { reasonText } from './reasonText';

interface NoneGoProps {
  windows: readonly Pick<ShownDeparture, 'departureTime'>[];
  mildest: ShownDeparture | undefined;
  /** Compares later departures, beginning at this time. */
  onAgain: ((departureMs: number) => void) | undefined;
}

/** Says that none of the compared departures can be recommended, and from when on to compare again. */
export function NoneGo({ windows, mildest, onAgain }: NoneGoProps) {
  const t = useText();
  const lastMs = Math.max(...windows.map(({ departureTime }) => departureTime.getTime()));
  const laterMs = useLaterDeparture(lastMs);
  const now = useJudgedPassage();
  const againMs = now?.verdict === 'GO' ? now.departureTime.getTime() : laterMs;
  return (
    <Notice signal={mildest ? 'warn' : 'danger'} title={t(texts.noneGo)}>
      {mildest && (
        <div>
          {t(texts.mildest, { departure: formatUtcSlotLabel(mildest.departureTime) })}
          {` · ${[t(verdicts[mildest.verdict]), reasonText(mildest, t)].filter(Boolean).join(' · ')}`}
        </div>
      )}
      {now?.verdict === 'GO' && <div>{t(texts.weatherBetter)}</div>}
      {againMs === null && <div>{t(texts.noLaterGo)}</div>}
      {againMs && onAgain && (
        <Button size="xs" onClick={() => onAgain(againMs)}>
          {t(texts.againFrom, { departure: formatUtcSlotLabel(new Date(againMs)) })}
        </Button>
      )}
    </Notice>
  );
}

/** See `findLaterDeparture`; undefined until it is known. */
function useLaterDeparture(lastMs: number): number | null | undefined {
  const passageInput = usePassageInput();
  const judging = usePassageJudging();
  const [laterMs, setLaterMs] = useState<number | null>();
  useEffect(
    () =>
      asyncEffect(async (signal) => {
        if (passageInput) setLaterMs(await findLaterDeparture(passageInput, judging, lastMs, signal));
      }),
    [passageInput, judging, lastMs],
  );
  return laterMs;
}
