/*
 * Renders one voyage of the official logbook as a landscape document in French and hands it to
 * PrintedDocument. PrintedLog takes the voyage from usePrintedLog, and the boxes, the table and
 * the footer are all drawn from that one session. endPrinting is passed on as the handler for the
 * end of the printing. Sentences about corrections come from corrections.ts and stand directly
 * below the facts or the entry that they concern. Missing values are printed as a dash, and small
 * helpers fix the language so that no cell has to name it.
 */
import { formatDate, formatNumber } from '../../core/i18n/format';
import { textsIn } from '../../core/i18n/texts';
import { DOUGLAS_SEA_STATE_LABELS } from '../../core/i18n/weatherNames';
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
  OFFICIAL_LOG_EVENT_LABELS,
  OFFICIAL_LOG_SAIL_PLAN_LABELS,
  OFFICIAL_LOG_VISIBILITY_LABELS,
  officialLog as texts,
} from './texts';
import { endPrinting, usePrintedLog } from './usePrintedLog';

// The authorities read French, so the document is French in any language of the program.
const t = textsIn('fr');
const dateText = (timeMs: number, parts: Intl.DateTimeFormatOptions) => formatDate(timeMs, parts, 'fr');
/**
 * The unit is added only to a real number, so 250 with "°" gives "250°" while null gives a bare
 * dash. Zero is a value and is printed as such.
 */
const numberText = (value: number | null, decimals?: number, unit = '') =>
  value === null ? NONE : formatNumber(value, decimals, 'fr') + unit;

/** Returns "20/12/2026" for "2026-12-20". */
const printedDay = (day: string) => day.split('-').reverse().join('/');

/** Prints the voyage that `printOfficialLog` was called with. */
export function PrintedLog() {
  // The count serves as the React key: when it changes, the document is mounted afresh, even if
  // the session is the same as before. Without a session nothing is rendered.
  const { session, count } = usePrintedLog();
  return session && <OfficialLogPrintView key={count} session={session} />;
}

/** The official log of a voyage as a printed document, laid out like the paper logbook. */
function OfficialLogPrintView({ session }: { session: OfficialLogSession }) {
  const { entries, departurePort, arrivalPort } = session;
  const { name, registration } = vesselOf(session);
  // Empty ports are dropped before joining, so a voyage that isn't closed yet shows "Brest" and
  // not "Brest → ".
  const ports = [departurePort, arrivalPort].filter(Boolean).join(' → ');
  // Empty dates are dropped before they are converted: "2026-06-12" and "2026-06-20" become
  // "12/06/2026 — 20/06/2026", and an open voyage has the first date only.
  const dates = [session.departureDate, session.arrivalDate].filter(Boolean).map(printedDay).join(' — ');
  const boat = [name, registration].filter(Boolean).join(' · ');
  // Read once, so that the line about the time zone covers the same moment that the footer prints.
  const now = Date.now();
  return (
    <PrintedDocument
      isLandscape
      runningHead={[boat, ports, dates].filter(Boolean).join('   |   ')}
      onDone={endPrinting}
    >
      <div className={styles.page}>
        <h1>Journal de Bord</h1>
        <p className={styles.rule}>Document réglementaire — Division 240 / Article 240-2.08</p>
        <VesselBox session={session} />
        <DavivuBox session={session} />
        <p className={styles.hours}>{printedTimeZone([...printedTimesMs(session), now])}</p>
        <EntriesTable entries={entries} />
        <footer className={styles.foot}>
          <span>
            Généré par Brivanta — {dateText(now, { day: '2-digit', month: '2-digit', year: 'numeric' })}{' '}
            {dateText(now, { hour: '2-digit', minute: '2-digit', second: '2-digit' })}
          </span>
          <span>
            {entries.length} entrée(s) — {ports}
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

/** Returns the times of all entries and corrections. */
function printedTimesMs(session: OfficialLogSession): number[] {
  // The line about the time zone must hold for the times in the correction sentences too, not only
  // for those of the entries. A correction made weeks later may fall under another UTC offset.
  const { entries } = session;
  // Entries and the voyage itself both keep their replaced versions in "earlier", so one pass over
  // them together collects the times of all corrections.
  const correctionTimes = [...entries, session].flatMap(({ earlier }) =>
    earlier.map(({ correctedAt }) => correctedAt),
  );
  return [...entries.map(({ timestamp }) => timestamp), ...correctionTimes].map((time) => Date.parse(time));
}

/**
 * Describes the boat that vesselOf returns for this voyage. A length of null or 0 becomes an empty
 * text, which Fact turns into a dash.
 */
function VesselBox({ session }: { session: OfficialLogSession }) {
  const vessel = vesselOf(session);
  return (
    <section className={styles.box}>
      <h2>Identification du Navire</h2>
      <dl className={styles.vessel}>
        <Fact label="Nom :">{vessel.name}</Fact>
        <Fact label="Immatriculation :">{vessel.registration}</Fact>
        <Fact label="Pavillon :">{vessel.flag}</Fact>
        <Fact label="Longueur :">{vessel.length ? numberText(vessel.length, undefined, ' m') : ''}</Fact>
        <Fact label="Type :">{vessel.hullType}</Fact>
        <Fact label="Port d'attache :">{vessel.homePort}</Fact>
        <Fact label="Chef de bord :">{vessel.skipper}</Fact>
        <Fact label="Équipage :">{vessel.crew.join(', ')}</Fact>
      </dl>
    </section>
  );
}

/** Ports and dates of the voyage, with their corrections. The code calls a voyage a "davivu". */
function DavivuBox({ session }: { session: OfficialLogSession }) {
  // An empty arrival date passes through printedDay unchanged and is then printed as a dash, so an
  // open voyage needs no special case here.
  return (
    <section className={styles.box}>
      <dl className={styles.way}>
        <Fact label="Port de départ :">{session.departurePort}</Fact>
        <Fact label="Port d'arrivée :">{session.arrivalPort}</Fact>
        <Fact label="Date :">{printedDay(session.departureDate)}</Fact>
        <Fact label="Date :">{printedDay(session.arrivalDate)}</Fact>
      </dl>
      {davivuCorrections(session, 'fr').map((correction) => (
        <p key={correction} className={styles.correction}>
          {correction}
        </p>
      ))}
    </section>
  );
}

/**
 * The order must match that of the cells in EntryRow, since nothing but the position links a
 * heading to its value. The remarks column is added separately in EntriesTable because it has its
 * own style; a row thus has COLUMNS.length + 1 cells, which is also the width of a correction row.
 */
const COLUMNS = [
  'Date/Heure',
  'Position',
  'Cap Vrai',
  'Cap Comp.',
  'Vit. Fond',
  'Vit. Surface',
  'Vent (kts/dir/Bf)',
  'Mer (Douglas)',
  'Visibilité',
  'Baro (hPa)',
  'Voilure',
  'Moteur (h)',
  'Sonde (m)',
  'Loch (NM)',
  'Quart',
];

/**
 * Each entry gets a table body of its own, which groups its row with the corrections that belong
 * to it.
 */
function EntriesTable({ entries }: { entries: readonly OfficialLogEntry[] }) {
  return (
    <table>
      <thead>
        <tr>
          {COLUMNS.map((column) => (
            <th key={column}>{column}</th>
          ))}
          <th className={styles.remarks}>Événements / Observations</th>
        </tr>
      </thead>
      {entries.map((entry) => (
        <tbody key={entry.id}>
          <EntryRow entry={entry} />
          {entryCorrections(entry, 'fr').map((correction) => (
            <tr key={correction}>
              <td colSpan={COLUMNS.length + 1} className={styles.correction}>
                {correction}
              </td>
            </tr>
          ))}
        </tbody>
      ))}
    </table>
  );
}

/**
 * Takes text only, and replaces an empty one with a dash. Callers can therefore pass a field as it
 * is stored.
 */
function Fact({ label, children }: { label: string; children: string }) {
  return (
    <div>
      <dt>{label}</dt> <dd>{children || NONE}</dd>
    </div>
  );
}

/**
 * Writes the cells in the order of COLUMNS, followed by the remarks. A position that is planned or
 * reckoned is marked as such, unless there is no latitude to mark. The sail plan of a planned
 * watch is left as a dash, because a new entry always carries some sail plan, "motor" by default,
 * which nobody has set yet.
 */
function EntryRow({ entry }: { entry: OfficialLogEntry }) {
  // Without a wind speed the whole wind cell is a dash, even if a direction is known. With 18 kts
  // from 225° and Beaufort 5 it reads "18 SW F5".
  const { windSpeedKts, windDir, seaState, visibility, watch, watchLeader, event, notes } = entry;
  const timeMs = Date.parse(entry.timestamp);
  return (
    <tr>
      <td>
        {dateText(timeMs, { day: '2-digit', month: '2-digit', year: '2-digit' })}
        <br />
        {dateText(timeMs, { hour: '2-digit', minute: '2-digit' })}
      </td>
      <td className={styles.position}>
        {formatLatDms(entry.lat)}
        <br />
        {formatLngDms(entry.lng)}
        {(entry.isPlanned || entry.isReckoned) && entry.lat !== null && ` (${t(texts.reckoned)})`}
      </td>
      <td>{numberText(entry.headingTrue, undefined, '°')}</td>
      <td>{numberText(entry.headingCompass, undefined, '°')}</td>
      <td>{numberText(entry.sogKts, 1)}</td>
      <td>{numberText(entry.stwKts, 1)}</td>
      <td>
        {windSpeedKts === null
          ? NONE
          : `${numberText(windSpeedKts)} ${officialLogCompass16(windDir)} F${entry.beaufort ?? NONE}`}
      </td>
      <td>
        {seaState === null ? NONE : `${seaState} — ${t(DOUGLAS_SEA_STATE_LABELS[seaState] ?? [NONE, NONE])}`}
      </td>
      <td>{visibility ? t(OFFICIAL_LOG_VISIBILITY_LABELS[visibility]) : NONE}</td>
      <td>{numberText(entry.pressureHpa)}</td>
      <td>{entry.isPlanned ? NONE : t(OFFICIAL_LOG_SAIL_PLAN_LABELS[entry.sailPlan])}</td>
      <td>{numberText(entry.engineHours)}</td>
      <td>{numberText(entry.depthM, 1)}</td>
      <td>{numberText(entry.logMileage, 1)}</td>
      <td className={styles.watch}>{watch ? `${watch}${watchLeader ? ` (${watchLeader})` : ''}` : NONE}</td>
      <td className={styles.remarks}>
        {entry.isPlanned && <b>{t(texts.planned).toUpperCase()} </b>}
        {event && <b>[{t(OFFICIAL_LOG_EVENT_LABELS[event]).toUpperCase()}] </b>}
        {notes || NONE}
      </td>
    </tr>
  );
}
