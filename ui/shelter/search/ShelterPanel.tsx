import { Button } from '@mantine/core';
import { RotateCw, X } from 'lucide-react';
import { haversineNm } from '../../../common/sphere';
import { askToNotifyOfDanger, startRouteWeatherMonitor } from '../../ahead/danger/routeMonitor';
import { dangersAhead, useRouteWatch } from '../../ahead/danger/useRouteWatch';
import { useShelterConfig } from '../../ahead/danger/useShelterConfig';
import { announcedText, changeText, reasonsText, unknownText } from '../../ahead/danger/watchTexts';
import { predictive } from '../../ahead/watch/predictiveTexts';
import { endsEarlyMs, hasSeenAll } from '../../ahead/watch/seenAhead';
import { formatNumber } from '../../core/i18n/format';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { dayAndClockText } from '../../core/i18n/times';
import { IconButton } from '../../core/kit/IconButton';
import kit from '../../core/kit/kit.module.css';
import { Section } from '../../core/kit/Panel';
import { Empty, Failed, Waiting } from '../../core/kit/phases';
import { Notice } from '../../core/kit/signals';
import { useNow } from '../../core/kit/useNow';
import { firstActiveWatch, useActiveWatches } from '../../core/session/activeWatches';
import { useBoat } from '../../core/session/useBoat';
import { stopScenario } from '../../onboard/simulation/beforeScenario';
import { SIMULATION_SCENARIOS } from '../../onboard/simulation/simulationScenarios';
import { simulations } from '../../onboard/simulation/simulationTexts';
import { startScenario } from '../../onboard/simulation/startScenario';
import { useHasPassage } from '../../planning/routes/useUserRoutes';
import { SHELTER_SCENARIO } from './demonstration';
import { dismissShelters, refreshShelters } from './followShelters';
import { ShelterCandidateCard } from './ShelterCandidateCard';
import styles from './shelter.module.css';
import type { DangerZone } from './shelters';
import { shelterTexts as texts } from './shelterTexts';
import { useShelterSearch } from './useShelterSearch';

/** The danger on the route, and where the boat can hide from it. */
export function ShelterPanel() {
  const t = useText();
  const { danger, status, isDismissed, demonstration } = useShelterSearch();
  const isShown = danger !== null && !isDismissed;
  return (
    <Section
      title={t(texts.title)}
      note={
        isShown && (
          <>
            <IconButton icon={RotateCw} label={t(texts.refresh)} onClick={refreshShelters} />
            {status === 'ready' && <IconButton icon={X} label={t(texts.dismiss)} onClick={dismissShelters} />}
          </>
        )
      }
    >
      <div className={styles.body}>
        {demonstration && <Notice signal="info">{t(texts.simulated)}</Notice>}
        {isShown ? (
          <>
            <DangerAheadCard danger={danger} />
            <Shelters />
          </>
        ) : (
          <NoDangerKnown />
        )}
        <Demonstration />
      </div>
    </Section>
  );
}

/** Why there is nothing to search for: only a watch that has seen everything ahead may call it clear. */
function NoDangerKnown() {
  const t = useText();
  const hasRoute = useHasPassage();
  const { isRunning, found } = useRouteWatch();
  const isDismissed = useShelterSearch((s) => s.isDismissed);
  const width = useShelterConfig((s) => s.config.corridorWidthNm);
  const language = useContentLanguage();
  const now = useNow(60_000);
  if (!hasRoute) return <Empty>{t(texts.noRoute)}</Empty>;
  if (!isRunning) {
    const start = () => {
      startRouteWeatherMonitor();
      void askToNotifyOfDanger();
    };
    return (
      <Notice signal="warn" action={<Button onClick={start}>{t(texts.startWatch)}</Button>}>
        {t(texts.watchOff)}
      </Notice>
    );
  }
  if (!found) return <Waiting lines={2}>{t(texts.checking)}</Waiting>;
  if (isDismissed)
    return (
      <Empty action={<Button onClick={refreshShelters}>{t(texts.refresh)}</Button>}>
        {t(texts.dismissed)}
      </Empty>
    );
  if (dangersAhead(found, found.checkedAt).length > 0)
    return <Waiting lines={2}>{t(texts.searching)}</Waiting>;
  const signs = [
    ...found.announced.map((alert) => announcedText(alert, t)),
    ...found.changes.map((change) => changeText(change, t)),
  ];
  if (signs.length > 0)
    return (
      <Notice signal="warn">
        {signs.map((sign) => (
          <div key={sign}>{sign}</div>
        ))}
      </Notice>
    );
  if (found.isTooEarly) return <Notice signal="warn">{t(texts.tooEarly)}</Notice>;
  if (found.unknown.length > 0)
    return (
      <Notice signal="warn" title={t(texts.notAllKnown)}>
        {found.unknown.map((days) => (
          <div key={days.waypointIndex}>{unknownText(days, t)}</div>
        ))}
      </Notice>
    );
  const endMs = endsEarlyMs(found);
  if (endMs !== null)
    return (
      <Notice signal="warn" title={t(texts.notAllKnown)}>
        {t(predictive.endsEarly, { time: dayAndClockText(endMs, language) })}
      </Notice>
    );
  if (!hasSeenAll(found, now)) return <Waiting lines={2}>{t(texts.checking)}</Waiting>;
  return (
    <Notice signal="good" title={t(texts.noAlerts)}>
      {t(texts.monitoring, { width })}
    </Notice>
  );
}

export function DangerAheadCard({ danger: { alert, distanceFromBoatNm } }: { danger: DangerZone }) {
  const t = useText();
  const language = useContentLanguage();
  const isDanger = alert.severity === 'danger';
  return (
    <Notice
      signal={isDanger ? 'danger' : 'warn'}
      title={`${t(isDanger ? texts.dangerAhead : texts.warningAhead)} · ${formatNumber(distanceFromBoatNm, 1, language)} NM`}
    >
      {alert.waypointName} — {dayAndClockText(alert.timeMs, language)}
      <div>{reasonsText(alert, t)}</div>
    </Notice>
  );
}

const AT_START_NM = 2;

function Shelters() {
  const t = useText();
  const { status, candidates, corridorNm: width, selectedId, demonstration } = useShelterSearch();
  const boat = useBoat((s) => s.position);
  const start = candidates[0]?.way[0];
  const isElsewhere = !boat || (start && haversineNm(boat.lat, boat.lng, start.lat, start.lng) > AT_START_NM);
  if (status === 'error') return <Failed title={t(texts.error)} onRetry={refreshShelters} />;
  if (status === 'searching' && candidates.length === 0) return <Waiting>{t(texts.searching)}</Waiting>;
  if (candidates.length === 0) return <Empty>{t(texts.none)}</Empty>;
  return (
    <>
      <div className={kit.note}>
        {t(texts.found, { count: candidates.length, width })}
        {status === 'searching' && ` · ${t(texts.searching)}`}
      </div>
      {isElsewhere && !demonstration && (
        <div className={kit.note}>{t(boat ? texts.fromDeparture : texts.noPosition)}</div>
      )}
      {candidates.map((candidate) => (
        <ShelterCandidateCard
          key={candidate.id}
          candidate={candidate}
          isSelected={candidate.id === selectedId}
        />
      ))}
      <div className={kit.note}>{t(texts.fromArrival)}</div>
    </>
  );
}

function Demonstration() {
  const t = useText();
  const runs = useShelterSearch((s) => s.demonstration !== null);
  const activeWatch = useActiveWatches(firstActiveWatch);
  const scenario = SIMULATION_SCENARIOS.find(({ id }) => id === SHELTER_SCENARIO);
  if (!scenario) return null;
  return (
    <>
      <Button
        variant="subtle"
        disabled={activeWatch !== null}
        onClick={() => (runs ? stopScenario() : startScenario(scenario))}
      >
        {t(runs ? texts.debugOff : texts.debugOn)}
      </Button>
      {activeWatch && <div className={kit.note}>{t(simulations.inEarnest, { what: t(activeWatch) })}</div>}
    </>
  );
}
