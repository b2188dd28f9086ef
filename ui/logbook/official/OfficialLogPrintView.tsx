import { formatDate, formatNumber } from '../../core/i18n/format';
import { textsIn } from '../../core/i18n/texts';
import { PrintedDocument } from '../../core/kit/PrintedDocument';
import { vesselOf } from '../../onboard/ship/vesselInfo';
import { davivuCorrections, entryCorrections } from './corrections';
import {
  formatLatDms,
  formatLngDms,
  NONE,
  type OfficialLogEntry,
  type OfficialLogSession,
  officialLogCompass16,
} from './officialLog';
import { printedTimeZone } from './printedTimeZone';
import styles from './printView.module.css';
import {
  DOUGLAS_SEA_STATE_LABELS,
  OFFICIAL_LOG_EVENT_LABELS,
  OFFICIAL_LOG_SAIL_PLAN_LABELS,
  OFFICIAL_LOG_VISIBILITY_LABELS,
  officialLog as texts,
} from './texts';
import { endPrinting, usePrintedLog } from './usePrintedLog';

/** The authority reads French, whatever language the sailor has chosen. */
const t = textsIn('fr');
const date = (timeMs: number, parts: Intl.DateTimeFormatOptions) => formatDate(timeMs, parts, 'fr');
const figure = (value: number | null, decimals?: number, unit = '') =>
  value === null ? NONE : formatNumber(value, decimals, 'fr') + unit;

/** "2026-12-20" as 20/12/2026. */
const printedDay = (day: string) => day.split('-').reverse().join('/');

export function PrintedLog() {
  const { session, count } = usePrintedLog();
  return session && <OfficialLogPrintView key={count} session={session} />;
}

/** One davivu as a page of the paper logbook. */
function OfficialLogPrintView({ session }: { session: OfficialLogSession }) {
  const { entries, departurePort, arrivalPort } = session;
  const vessel = vesselOf(session);
  const departureDate = printedDay(session.departureDate);
  const arrivalDate = printedDay(session.arrivalDate);
  const way = [departurePort, arrivalPort].filter(Boolean).join(' → ');
  const dates = [departureDate, arrivalDate].filter(Boolean).join(' — ');
  const boat = [vessel.name, vessel.registration].filter(Boolean).join(' · ');
  const times = entries.map(({ timestamp }) => timestamp);
  const corrected = [...entries, session].flatMap(({ earlier }) =>
    earlier.map(({ correctedAt }) => correctedAt),
  );
  const now = Date.now();
  const day = { day: '2-digit', month: '2-digit', year: 'numeric' } as const;
  return (
    <PrintedDocument
      isLandscape
      runningHead={[boat, way, dates].filter(Boolean).join('   |   ')}
      onDone={endPrinting}
    >
      <div className={styles.page}>
        <h1>Journal de Bord</h1>
        <p className={styles.rule}>Document réglementaire — Division 240 / Article 240-2.08</p>
        <section className={styles.box}>
          <h2>Identification du Navire</h2>
          <dl className={styles.vessel}>
            <Fact label="Nom :">{vessel.name}</Fact>
            <Fact label="Immatriculation :">{vessel.registration}</Fact>
            <Fact label="Pavillon :">{vessel.flag}</Fact>
            <Fact label="Longueur :">{vessel.length ? figure(vessel.length, undefined, ' m') : ''}</Fact>
            <Fact label="Type :">{vessel.hullType}</Fact>
            <Fact label="Port d'attache :">{vessel.homePort}</Fact>
            <Fact label="Chef de bord :">{vessel.skipper}</Fact>
            <Fact label="Équipage :">{vessel.crew.join(', ')}</Fact>
          </dl>
        </section>
        <section className={styles.box}>
          <dl className={styles.way}>
            <Fact label="Port de départ :">{departurePort}</Fact>
            <Fact label="Port d'arrivée :">{arrivalPort}</Fact>
            <Fact label="Date :">{departureDate}</Fact>
            <Fact label="Date :">{arrivalDate}</Fact>
          </dl>
          {davivuCorrections(session, 'fr').map((correction) => (
            <p key={correction} className={styles.correction}>
              {correction}
            </p>
          ))}
        </section>
        <p className={styles.hours}>
          {printedTimeZone([...times, ...corrected].map((time) => Date.parse(time)))}
        </p>
        <table>
          <thead>
            <tr>
              <th>Date/Heure</th>
              <th>Position</th>
              <th>Cap Vrai</th>
              <th>Cap Comp.</th>
              <th>Vit. Fond</th>
              <th>Vit. Surface</th>
              <th>Vent (kts/dir/Bf)</th>
              <th>Mer (Douglas)</th>
              <th>Visibilité</th>
              <th>Baro (hPa)</th>
              <th>Voilure</th>
              <th>Moteur (h)</th>
              <th>Sonde (m)</th>
              <th>Loch (NM)</th>
              <th>Quart</th>
              <th className={styles.remarks}>Événements / Observations</th>
            </tr>
          </thead>
          {entries.map((entry) => (
            <tbody key={entry.id}>
              <Line entry={entry} />
              {entryCorrections(entry, 'fr').map((correction) => (
                <tr key={correction}>
                  <td colSpan={16} className={styles.correction}>
                    {correction}
                  </td>
                </tr>
              ))}
            </tbody>
          ))}
        </table>
        <footer className={styles.foot}>
          <span>
            Généré par Brivanta — {date(now, day)}{' '}
            {date(now, { hour: '2-digit', minute: '2-digit', second: '2-digit' })}
          </span>
          <span>
            {entries.length} entrée(s) — {way}
          </span>
        </footer>
        <div className={styles.signatures}>
          <div>Signature du Chef de Bord</div>
          <div>Cachet / Observations</div>
        </div>
      </div>
    </PrintedDocument>
  );
}

function Fact({ label, children }: { label: string; children: string }) {
  return (
    <div>
      <dt>{label}</dt> <dd>{children || NONE}</dd>
    </div>
  );
}

function Line({ entry }: { entry: OfficialLogEntry }) {
  const { windSpeedKts, windDir, seaState, visibility, watch, watchLeader, event, notes } = entry;
  const timeMs = Date.parse(entry.timestamp);
  return (
    <tr>
      <td>
        {date(timeMs, { day: '2-digit', month: '2-digit', year: '2-digit' })}
        <br />
        {date(timeMs, { hour: '2-digit', minute: '2-digit' })}
      </td>
      <td className={styles.position}>
        {formatLatDms(entry.lat)}
        <br />
        {formatLngDms(entry.lng)}
        {entry.isPlanned && entry.lat !== null && ` (${t(texts.reckoned)})`}
      </td>
      <td>{figure(entry.headingTrue, undefined, '°')}</td>
      <td>{figure(entry.headingCompass, undefined, '°')}</td>
      <td>{figure(entry.sogKts, 1)}</td>
      <td>{figure(entry.stwKts, 1)}</td>
      <td>
        {windSpeedKts === null
          ? NONE
          : `${figure(windSpeedKts)} ${officialLogCompass16(windDir)} F${entry.beaufort ?? NONE}`}
      </td>
      <td>
        {seaState === null ? NONE : `${seaState} — ${t(DOUGLAS_SEA_STATE_LABELS[seaState] ?? [NONE, NONE])}`}
      </td>
      <td>{visibility ? t(OFFICIAL_LOG_VISIBILITY_LABELS[visibility]) : NONE}</td>
      <td>{figure(entry.pressureHpa)}</td>
      <td>{entry.isPlanned ? NONE : t(OFFICIAL_LOG_SAIL_PLAN_LABELS[entry.sailPlan])}</td>
      <td>{figure(entry.engineHours)}</td>
      <td>{figure(entry.depthM, 1)}</td>
      <td>{figure(entry.logMileage, 1)}</td>
      <td className={styles.watch}>{watch ? `${watch}${watchLeader ? ` (${watchLeader})` : ''}` : NONE}</td>
      <td className={styles.remarks}>
        {entry.isPlanned && <b>{t(texts.planned).toUpperCase()} </b>}
        {event && <b>[{t(OFFICIAL_LOG_EVENT_LABELS[event]).toUpperCase()}] </b>}
        {notes || NONE}
      </td>
    </tr>
  );
}
