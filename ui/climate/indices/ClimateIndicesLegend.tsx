/*
 * Lists the newest value of each climate index with its months and phase, and lets the user show
 * the region of one index on the chart. The outer component reads the published indices and passes
 * them down, because they serve two purposes: they are merged with the service's answers for the
 * list, and they decide whether a failed request is worth reporting. For the second purpose it
 * puts its own `ReportState` around the list, so reports from below pass through its filter. The
 * buttons write the chosen index to the `useClimateZone` store, from which the map layer draws.
 */
import { MapPin } from 'lucide-react';
import { type CSSProperties, useCallback, useContext } from 'react';
import { useText } from '../../core/i18n/texts';
import { IconButton } from '../../core/kit/IconButton';
import kit from '../../core/kit/kit.module.css';
import { Failed, Waiting } from '../../core/kit/phases';
import { Legend } from '../../core/map/legends/Legend';
import legends from '../../core/map/legends/legends.module.css';
import { READY } from '../../core/net/answer';
import { ReportState, type StateReporter } from '../../core/net/reportState';
import { service } from '../../core/net/services';
import { showWay } from '../../core/session/useFlyTo';
import styles from '../climate.module.css';
import { indicesLayer } from '../texts';
import { CLIMATE_INDEX_COUNT, type ClimateIndex, newestIndices, phaseOf } from './climateIndices';
import { climateZonePlaces, useClimateZone } from './climateZone';
import { monthsText, phaseText } from './indexTexts';
import { indices as texts } from './indicesTexts';
import { useClimateIndices, usePublishedIndices } from './useClimateIndices';

/**
 * Passed to the `scaled` class as `--scale`. A neutral phase takes the normal text colour, so only
 * the other two stand out.
 */
const PHASE_COLOURS = { positive: '#fbbf24', negative: '#67e8f9', neutral: 'var(--text)' };

/** Shows the region of an index on the chart, or hides it again. */
function toggleZone(index: ClimateIndex, isShown: boolean) {
  // `isShown` is the state before the click. The store holds one index, so showing the second
  // replaces the first.
  useClimateZone.setState({ shownIndex: isShown ? null : index });
  if (isShown) return;
  // Collects the points to bring into view: the corners of an area, or the position of a place
  // that has none. For ENSO these are the five points of the closed ring, for NAO the two pressure
  // centres.
  showWay(
    climateZonePlaces(index).flatMap(({ area, lat, lng }) =>
      area
        ? area.flat().map(([cornerLat, cornerLng]) => ({ lat: cornerLat, lng: cornerLng }))
        : [{ lat, lng }],
    ),
  );
}

/** Legend section: the phase of each climate index, with its months. */
export function ClimateIndicesLegend() {
  const published = usePublishedIndices();
  const report = useContext(ReportState);
  // `newestIndices` gives at most one entry per index, so a file with ENSO alone, even in several
  // periods, counts 1 of 2 and failures are still reported.
  const isPublished = newestIndices(published).length === CLIMATE_INDEX_COUNT;
  // The layer's switch shows no failed request if the published file has all indices, even old ones: the legend shows the months
  // of each value.
  const reportMissing = useCallback<StateReporter>(
    (answer, state, retry) => report(answer, isPublished && state?.phase === 'failed' ? READY : state, retry),
    [report, isPublished],
  );
  return (
    <ReportState value={reportMissing}>
      <Indices published={published} />
    </ReportState>
  );
}

function Indices({ published }: { published: readonly ClimateIndex[] }) {
  const t = useText();
  const { newest, answers } = useClimateIndices(published);
  // Compared by id and not by object, so the button stays pressed when a newer value of the same
  // index arrives.
  const shownId = useClimateZone((s) => s.shownIndex?.id);
  // One message stands for all failed requests. Unlike the report to the layer's switch, it
  // appears even if the published file has all indices.
  const failure = answers.find((answer) => answer.phase === 'failed');
  // The placeholder is for an empty list only: one known index is listed at once while the other
  // is still loading.
  return (
    <Legend title={indicesLayer.layer} isAside>
      {newest.map((index) => (
        <div key={index.id} className={styles.index}>
          <div>
            <span className={kit.note}>
              {t(texts[index.id])} · {t(monthsText(index))}
            </span>
            <b className="scaled" style={{ '--scale': PHASE_COLOURS[phaseOf(index)] } as CSSProperties}>
              {t(phaseText(index))}
            </b>
          </div>
          <IconButton
            icon={MapPin}
            label={t(texts.showOnMap)}
            size={36}
            aria-pressed={shownId === index.id}
            color={shownId === index.id ? 'yellow' : 'gray'}
            onClick={() => toggleZone(index, shownId === index.id)}
          />
        </div>
      ))}
      {newest.length === 0 && answers.some(({ phase }) => phase === 'loading') && (
        <Waiting lines={2}>{t(texts.waiting)}</Waiting>
      )}
      {failure && <Failed isOffline={failure.isOffline} title={t(failure.reason)} />}
      <p className={legends.source}>
        <a href={service('climateIndices').url} target="_blank" rel="noreferrer">
          {t(texts.source)}
        </a>
      </p>
    </Legend>
  );
}
