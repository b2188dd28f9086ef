import { useEffect, useState } from 'react';
import type { Answer } from '../../core/net/answer';
import { desktopBridge } from '../../core/net/desktopBridge';
import { useAnswer } from '../../core/net/useAnswer';
import { useHostStatus } from '../../core/net/useHostStatus';
import { fetchClimateJson } from '../climateFiles';
import {
  type ClimateIndex,
  ClimateIndicesFile,
  ElNinoTable,
  NorthAtlanticTable,
  newestIndices,
} from './climateIndices';

interface ClimateIndices {
  newest: readonly ClimateIndex[];
  /** The answers of the climate service, to show which index is loading or has failed. */
  answers: readonly Answer<ClimateIndex | null>[];
}

/** The indices in the file `climate-indices/current.json`, which is read again when the host has updated it. */
export function usePublishedIndices(): readonly ClimateIndex[] {
  const [published, setPublished] = useState<readonly ClimateIndex[]>([]);
  const hostState = useHostStatus(desktopBridge()?.climateData)?.state;
  useEffect(() => {
    if (hostState === 'checking' || hostState === 'updating') return;
    void fetchClimateJson('climate-indices/current.json', ClimateIndicesFile).then((file) => {
      if (file) setPublished(file);
    });
  }, [hostState]);
  return published;
}

/** The newest value of each index, from the climate service or from `published`. */
export function useClimateIndices(published: readonly ClimateIndex[]): ClimateIndices {
  const answers = [
    useAnswer('climateIndices', '/data/indices/RONI.ascii.txt', ElNinoTable),
    useAnswer(
      'climateIndices',
      '/products/precip/CWlink/pna/norm.nao.monthly.b5001.current.ascii',
      NorthAtlanticTable,
    ),
  ];
  const fetched = answers.flatMap((answer) => (answer.phase === 'ready' && answer.value) || []);
  return { newest: newestIndices([...fetched, ...published]), answers };
}
