/*
 * Renders the ensemble section of a routing result and starts, cancels or clears its computation
 * through the `useEnsembleRouting` store. The bundle comes from the result, but first passes
 * through `ensembleOnBoard`, which withholds it once the loaded weather is clearly worse than that
 * of the route. A withheld bundle is treated like a missing one: the introduction replaces the
 * figures, and the button offers a first computation. Progress and errors come from the store, and
 * `Bundle` turns the statistics into figures and warnings.
 */
import { Button } from '@mantine/core';
import { Spline } from 'lucide-react';
import { formatDaysHoursMinutes } from '../../core/i18n/durations';
import { formatNumber } from '../../core/i18n/format';
import { type TextLookup, useText } from '../../core/i18n/texts';
import { Figures } from '../../core/kit/Figures';
import kit from '../../core/kit/kit.module.css';
import { Section } from '../../core/kit/Panel';
import { Chip, Notice } from '../../core/kit/signals';
import { useNow } from '../../core/kit/useNow';
import type { UserWaypoint } from '../../planning/routes/userRoute';
import { useLoadedWeatherForWarnings } from '../../weather/at/useWeatherAt';
import { ensemblesIn } from '../../weather/ensemble/ensembleForecast';
import { MAX_CALLS } from '../../weather/ensemble/memberWinds';
import { useGribStack } from '../../weather/grib/files/useGribStack';
import { CONFIDENCE_SIGNALS } from '../departures/DeparturesTable';
import { hasPassed } from '../departures/departureTimes';
import { ensembleOnBoard } from '../departures/weatherOnBoard';
import type { IsochroneResult } from '../isochroneResult';
import { RunStatus } from '../panel/RunStatus';
import { activePolar, usePolarSelection } from '../polar/usePolarSelection';
import styles from '../routing.module.css';
import { isochrone, ensembleRouting as texts } from '../texts';
import { Explanation } from '../words/Explanation';
import type { EnsembleBundle } from './ensembleBundle';
import { ForecastAge } from './ForecastAge';
import { useEnsembleRouting } from './useEnsembleRouting';

interface EnsembleRoutesProps {
  result: IsochroneResult;
  waypoints: readonly UserWaypoint[];
}

/**
 * Shows how much the passage differs between the members of an ensemble forecast, and has buttons to compute and delete
 * the ensemble.
 */
export function EnsembleRoutes({ result, waypoints }: EnsembleRoutesProps) {
  const t = useText();
  const polar = usePolarSelection(activePolar);
  const gribFile = useGribStack((s) => s.gribFile);
  // Without a selector, this subscribes to the whole store, so progress redraws the section.
  // `error` carries the `computedAt` of its run, and is shown only while that run is the displayed
  // result.
  const { status, progress, isWaiting, error } = useEnsembleRouting();
  // Taken from the store's current state, as the actions need no subscription of their own.
  const { computeEnsemble, cancelEnsemble, clearEnsemble } = useEnsembleRouting.getState();
  const { isPartialRoute, selectedParetoIndex } = result;
  // A bundle with low confidence always stays, since disagreement still counts in worse weather.
  const ensemble = ensembleOnBoard(result.ensemble, result.optimizedRoute, useLoadedWeatherForWarnings());
  // Looked at again every minute. Once the departure has passed, only the confidence chip goes;
  // the figures stay.
  const isPast = hasPassed(result.config, useNow(60_000));
  // Must stay below the hooks, because React needs the same hook calls in each render, also when
  // nothing is shown.
  if (isPartialRoute) return null;
  return (
    <Section
      title={t(texts.title)}
      note={
        ensemble &&
        !isPast && (
          <Chip signal={CONFIDENCE_SIGNALS[ensemble.spread.confidence]}>
            {t(texts[ensemble.spread.confidence])}
          </Chip>
        )
      }
    >
      <div className={styles.stack}>
        {ensemble && ensemble.paretoIndex !== selectedParetoIndex && (
          <Notice signal="warn">{t(texts.formerRoute)}</Notice>
        )}
        {ensemble?.forecastAt !== undefined && <ForecastAge forecastAt={ensemble.forecastAt} />}
        {ensemble ? <Bundle bundle={ensemble} t={t} /> : <span className={kit.note}>{t(texts.intro)}</span>}
        {ensemble && <Explanation part="ensemble" result={result} />}
        {error?.runComputedAt === result.computedAt && <Notice signal="danger">{t(error.reason)}</Notice>}
        {status === 'computing' ? (
          <RunStatus
            percent={progress}
            label={t(texts.progress)}
            status={t(isWaiting ? isochrone.waiting : texts.progress)}
            onCancel={cancelEnsemble}
          />
        ) : (
          <div className={styles.chips}>
            <Button
              style={{ flex: 1 }}
              leftSection={<Spline size={16} aria-hidden />}
              disabled={!polar}
              onClick={() => {
                // The button is disabled without a polar, but the check also narrows the type for
                // the call. The promise isn't awaited: its progress and failure are read from the
                // store.
                if (polar) void computeEnsemble(waypoints, polar, gribFile);
              }}
            >
              {t(ensemble ? texts.again : texts.compute)}
            </Button>
            {ensemble && (
              <Button color="red" variant="outline" onClick={clearEnsemble}>
                {t(texts.clear)}
              </Button>
            )}
          </div>
        )}
        {ensemblesIn(gribFile).length === 0 && !ensemble && (
          <span className={kit.note}>{t(texts.cost, { calls: MAX_CALLS })}</span>
        )}
      </div>
    </Section>
  );
}

/** Wind limits. The probability of exceeding one is listed if it is higher than `minShare`. */
const LIMITS = [
  { kn: 25, field: 'pWind25', minShare: 0.1 },
  { kn: 35, field: 'pWind35', minShare: 0.05 },
] as const;

/**
 * `routes` doesn't include the partial members, so the notice adds both for its total: with 46
 * routes and 4 partial ones it tells of 4 out of 50, while the members figure says 46.
 */
function Bundle({ bundle, t }: { bundle: EnsembleBundle; t: TextLookup }) {
  const { spread, routes, partialCount, riskMetrics } = bundle;
  const { minTimeHours, maxTimeHours, meanTimeHours, midpointSpreadNm } = spread;
  // Rounded to whole hours, so 52.4 and 60.7 become "52–61", and members that differ by minutes
  // may show the same hour twice.
  const hours = [minTimeHours, maxTimeHours].map((value) => value.toFixed(0)).join('–');
  return (
    <>
      <Figures
        figures={[
          { label: t(texts.arrival), value: hours, unit: 'h' },
          { label: t(texts.mean), value: formatDaysHoursMinutes(meanTimeHours) },
          { label: t(texts.spread), value: formatNumber(midpointSpreadNm, 0), unit: 'NM' },
          { label: t(texts.members), value: String(routes.length) },
        ]}
      />
      {partialCount > 0 && (
        <Notice signal="warn">
          {t(texts.partial, { count: partialCount, total: partialCount + routes.length })}
        </Notice>
      )}
      {LIMITS.map(({ kn, field, minShare }) => {
        // The highest share at any sample counts, not the mean: 0.02, 0.3 and 0.12 give 0.3, shown
        // as 30 percent. The 0 covers an empty list, for which `Math.max` would return -Infinity.
        const share = Math.max(0, ...riskMetrics.map((sample) => sample[field]));
        // The limit itself isn't enough: a share of exactly 0.1 above 25 kn stays hidden. A share
        // of 0.06 is listed for 35 kn but not for 25 kn, as stronger wind is worth a warning at a
        // lower probability.
        return (
          share > minShare && (
            <div key={kn} className={styles.footer}>
              <span>{t(texts.above, { kn })}</span>
              <b className={styles.worse}>{t(texts.ofMembers, { percent: Math.round(100 * share) })}</b>
            </div>
          )
        );
      })}
    </>
  );
}
