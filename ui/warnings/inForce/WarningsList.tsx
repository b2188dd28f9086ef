/*
 * Shows the warnings in force as rows that open one at a time, with the filters and the state of
 * the sources above them. The components pass little to each other and read the shared store
 * instead, so a chosen filter or a newly loaded list reaches each part that uses it. The loader
 * fills `lists` and `warnings`, and the chart's layer writes to `onChart` how well the sources
 * cover the view. An empty list always comes with an explanation, because only complete and
 * current lists can show that no warning is in force.
 */
import { ActionIcon, Button } from '@mantine/core';
import { ChevronDown, ChevronUp, Filter, RefreshCw } from 'lucide-react';
import { useState } from 'react';
import { formatRoughAge } from '../../core/i18n/durations';
import { type Text, useText } from '../../core/i18n/texts';
import { Fold } from '../../core/kit/Fold';
import kit from '../../core/kit/kit.module.css';
import { Empty, Waiting } from '../../core/kit/phases';
import { ChoiceChip, type Condition, Notice, StateMark } from '../../core/kit/signals';
import { Tooltip } from '../../core/kit/Tooltip';
import { useNow } from '../../core/kit/useNow';
import { service } from '../../core/net/services';
import { showPlace, showWay } from '../../core/session/useFlyTo';
import { WARNING_SOURCES, type WarningSource } from '../sources/navWarningSources';
import styles from '../warnings.module.css';
import { nav } from '../warningsTexts';
import { daysWithoutNew } from './coverage';
import { hasAddress, refresh } from './loadNavWarnings';
import { type NavWarning, SEVERITIES } from './navWarning';
import { SEVERITY_LOOK } from './severityLook';
import { type SourceList, setAgeFilter, setSeverityFilter, useNavWarnings } from './useNavWarnings';
import { useShownWarnings } from './useShownWarnings';
import { sourceName, WarningFacts } from './WarningFacts';

/** The panel's list of warnings, with its filters and the state of the sources. */
export function WarningsList() {
  const t = useText();
  const { filtered } = useShownWarnings();
  const loading = useNavWarnings((s) => s.loading);
  // The number before filtering: "3/12" tells the reader that the filters hide nine warnings.
  const count = useNavWarnings((s) => s.warnings.length);
  // Only the visibility of the filter chips. The chosen filters are in the store and stay in force
  // when the chips are hidden.
  const [isFiltering, setIsFiltering] = useState(false);
  // One id for the whole list, so opening a row closes the one before. As a warning keeps its id
  // when its list is loaded again, an open row stays open after a refresh.
  const [openId, setOpenId] = useState<string | null>(null);
  return (
    <div className={styles.stack}>
      <div className={styles.chips}>
        <span style={{ flex: 1 }}>{count > 0 && `${filtered.length}/${count}`}</span>
        <Tooltip content={t(nav.filters)}>
          <ActionIcon
            aria-label={t(nav.filters)}
            aria-pressed={isFiltering}
            onClick={() => setIsFiltering(!isFiltering)}
          >
            <Filter size={16} />
          </ActionIcon>
        </Tooltip>
        <Tooltip content={t(nav.refresh)}>
          <ActionIcon aria-label={t(nav.refresh)} loading={loading} onClick={refresh}>
            <RefreshCw size={16} />
          </ActionIcon>
        </Tooltip>
      </div>
      <ChartCoverage />
      {isFiltering && <Filters />}
      <Sources />
      {filtered.length === 0 ? (
        <EmptyList />
      ) : (
        <div className={styles.list}>
          {filtered.map((warning) => (
            <WarningRow
              key={warning.id}
              warning={warning}
              isOpen={openId === warning.id}
              onPress={() => setOpenId(openId === warning.id ? null : warning.id)}
            />
          ))}
        </div>
      )}
    </div>
  );
}

/** Warns if the sources don't cover the waters on the chart: the list may be full of warnings for other waters. */
function ChartCoverage() {
  const t = useText();
  const { onChart, lists } = useNavWarnings();
  // `onChart` is null while the chart's layer isn't mounted. Nothing is shown then, nor while the
  // coverage is "loading" or "ready".
  if (onChart?.phase !== 'nothing' && onChart?.phase !== 'failed') return null;
  // A list that was kept after a failure is still "ready", so its waters are named too. If no list
  // is ready, the notice has only its title.
  const readySources = WARNING_SOURCES.filter(({ id }) => lists[id]?.phase === 'ready');
  return (
    <Notice signal="warn" title={t(nav.notHere)}>
      {onChart.phase === 'failed'
        ? t(onChart.reason)
        : readySources.length > 0 &&
          t(nav.only, { waters: readySources.map(({ waters }) => t(waters)).join('; ') })}
    </Notice>
  );
}

/**
 * The days are the stored filter value and also the React key, so each number may occur only once.
 */
const AGES: readonly [days: number, label: Text][] = [
  [30, nav.age30],
  [90, nav.age90],
  [365, nav.age365],
  [0, nav.ageAll],
];

/** Filters by severity, each with its number of warnings, and by age. */
function Filters() {
  const t = useText();
  const { ageFiltered } = useShownWarnings();
  const { severityFilter, ageFilter } = useNavWarnings();
  // Counted in `ageFiltered`, not in the list on display: with "danger" chosen, the other chips
  // still tell how many warnings they would bring.
  const countOf = (severity: string) => ageFiltered.filter((warning) => warning.severity === severity).length;
  return (
    <>
      <fieldset className={styles.chips} aria-label={t(nav.severity)}>
        <ChoiceChip chosen={severityFilter === 'all'} onChoose={() => setSeverityFilter('all')}>
          {t(nav.all)} ({ageFiltered.length})
        </ChoiceChip>
        {SEVERITIES.map((severity) => {
          // Renamed with a capital letter, because JSX takes a lower-case tag for an HTML element.
          const { icon: Sign, colour, label } = SEVERITY_LOOK[severity];
          return (
            <ChoiceChip
              key={severity}
              chosen={severityFilter === severity}
              onChoose={() => setSeverityFilter(severity)}
            >
              <span style={{ color: colour, display: 'flex' }}>
                <Sign size={14} />
              </span>
              {t(label)} ({countOf(severity)})
            </ChoiceChip>
          );
        })}
      </fieldset>
      <fieldset className={styles.chips} aria-label={t(nav.age)}>
        {AGES.map(([days, label]) => (
          <ChoiceChip key={days} chosen={ageFilter === days} onChoose={() => setAgeFilter(days)}>
            {t(label)}
          </ChoiceChip>
        ))}
      </fieldset>
    </>
  );
}

/**
 * A warning as a button with two short lines, and its details below while it is open. The list
 * holds the open state, so the row only reports that it was pressed.
 */
function WarningRow({
  warning,
  isOpen,
  onPress,
}: {
  warning: NavWarning;
  isOpen: boolean;
  onPress: () => void;
}) {
  const t = useText();
  // The first line repeats no title: its first occurrence is cut from the text, line breaks become
  // spaces, and 120 characters are kept. The title "WRECK" with the text "WRECK", a line break and
  // "IN 50-10N" reads "WRECK IN 50-10N".
  const { title, description, severity, source, messageNumber, dateIssued, places, areas } = warning;
  const { icon: Sign, colour, label } = SEVERITY_LOOK[severity];
  const Arrow = isOpen ? ChevronUp : ChevronDown;
  // The corners of the areas and the single places together decide what the button does: a lone
  // position goes to `showPlace`, while an area with four corners goes to `showWay` with all four.
  // Without positions a text takes the button's place.
  const positions = [...areas.flat(), ...places];
  const [first] = positions;
  // Left out if the title is already the number. An undefined, empty or false value is dropped
  // when the line is joined, so it leaves no stray separator.
  const number = messageNumber && messageNumber !== title && `#${messageNumber}`;
  return (
    <div>
      <button type="button" className={styles.warning} aria-expanded={isOpen} onClick={onPress}>
        <span style={{ color: colour }}>
          <Sign size={20} />
        </span>
        <span className={styles.lines}>
          <span className={styles.line} style={{ display: 'block' }}>
            <b>{title}</b> {description.replace(title, '').replace(/\s+/g, ' ').slice(0, 120)}
          </span>
          <span className={`${styles.line} ${kit.soft}`} style={{ display: 'block' }}>
            {[t(label), sourceName(source), number, dateIssued].filter(Boolean).join(' · ')}
          </span>
        </span>
        <Arrow size={16} aria-hidden />
      </button>
      {isOpen && (
        <div className={styles.detail}>
          {first ? (
            <Button
              size="xs"
              onClick={() => (positions.length === 1 ? showPlace(first.lat, first.lng) : showWay(positions))}
            >
              {t(nav.see)}
            </Button>
          ) : (
            <span className={kit.soft}>{t(nav.noPosition)}</span>
          )}
          <WarningFacts warning={warning} />
        </div>
      )}
    </div>
  );
}

/**
 * After a failed request an earlier list stays "ready" but is marked as old. Its warnings are
 * still shown, but it can't prove that there are no others.
 */
const isUpToDate = (list: SourceList) => list.phase === 'ready' && !list.isOld;

/** Says why the list is empty: filters, loading, a failure, or no warnings in force. */
function EmptyList() {
  const t = useText();
  const { lists, warnings } = useNavWarnings();
  const sourceLists = Object.values(lists);
  // Comes first, because warnings hidden by the filters prove that the list isn't empty, even
  // while some sources are still loading.
  if (warnings.length > 0) return <Empty>{t(nav.filtered, { count: warnings.length })}</Empty>;
  if (sourceLists.some(({ phase }) => phase === 'loading')) return <Waiting>{t(nav.loading)}</Waiting>;
  // `every` is true for an empty array, so without the check of the length no sources at all would
  // pass for no warnings in force. A single failed or old list is enough to make the answer
  // unknown.
  const isComplete = sourceLists.length > 0 && sourceLists.every(isUpToDate);
  if (!isComplete) return <Notice signal="warn">{t(nav.unknown)}</Notice>;
  // The sources with an address are those for which `openNavWarnings` creates lists, so the text
  // names the waters to which the empty result applies.
  const waters = WARNING_SOURCES.filter(hasAddress).map((source) => t(source.waters));
  return (
    <Empty>
      {t(nav.empty)}
      <div>{t(nav.only, { waters: waters.join('; ') })}</div>
    </Empty>
  );
}

function conditionOf(sourceLists: readonly SourceList[]): Condition {
  // Loading outranks failure: with one list loading and another failed, the mark shows "starting"
  // until the loading ends.
  if (sourceLists.some(({ phase }) => phase === 'loading')) return 'starting';
  return sourceLists.every(isUpToDate) ? 'connected' : 'warning';
}

/** The sources with their waters, and the state of each list. */
function Sources() {
  const t = useText();
  const lists = useNavWarnings((s) => s.lists);
  const sourceLists = Object.values(lists);
  // Compared with the number of lists, not of sources: a source without an address has no list and
  // isn't counted, but still gets its own line below.
  const upToDate = sourceLists.filter(isUpToDate).length;
  return (
    <Fold
      head={
        <StateMark condition={conditionOf(sourceLists)}>
          {t(nav.sources)} {upToDate}/{sourceLists.length}
        </StateMark>
      }
    >
      {WARNING_SOURCES.map((source) => (
        <SourceLine key={source.id} source={source} list={lists[source.id]} />
      ))}
      <p className={kit.soft}>{t(nav.noneElsewhere)}</p>
    </Fold>
  );
}

const MINUTE_MS = 60_000;

/** One source: its name and waters, and the number and age of its warnings or why there are none. */
function SourceLine({ source, list }: { source: WarningSource; list: SourceList | undefined }) {
  const t = useText();
  const now = useNow(MINUTE_MS);
  const describe = (): [Condition, string] => {
    // `openNavWarnings` gives a list only to sources with an address.
    if (!list) return ['off', t(nav.noAddress)];
    if (list.phase === 'loading') return ['starting', t(nav.loading)];
    if (list.phase === 'failed') return ['failed', t(list.reason)];
    const { warnings, fetchedAt, isOld } = list;
    // Null up to the end of the seventh day, or if no warning has a known date. A newest warning
    // from 12 days ago gives 12, which turns the mark to "warning" even if the list has just been
    // loaded.
    const days = daysWithoutNew(warnings, now);
    // The parts that don't apply are false and are filtered out below. A `fetchedAt` later than
    // `now` counts as an age of 0.
    const details = [
      isOld && t(nav.unreachable),
      t(nav.loaded, { count: warnings.length, age: formatRoughAge(Math.max(0, now - fetchedAt)) }),
      days !== null && t(nav.newest, { count: days }),
    ];
    return [isOld || days !== null ? 'warning' : 'connected', details.filter(Boolean).join(' · ')];
  };
  const [condition, description] = describe();
  return (
    <div className={styles.source}>
      <span>
        {service(source.service).name} · {t(source.waters)}
      </span>
      <span className={kit.soft}>
        <StateMark condition={condition}>{description}</StateMark>
      </span>
    </div>
  );
}
