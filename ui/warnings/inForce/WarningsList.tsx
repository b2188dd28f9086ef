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
import { silentDays } from './coverage';
import { hasAddress, refresh } from './loadNavWarnings';
import { type NavWarning, SEVERITIES } from './navWarning';
import { SEVERITY_LOOK } from './severityLook';
import { type SourceNews, setAgeFilter, setSeverityFilter, useNavWarnings } from './useNavWarnings';
import { useShownWarnings } from './useShownWarnings';
import { sourceName, WarningFacts } from './WarningFacts';

/** The warnings in force, and from where there are none to be had. */
export function WarningsList() {
  const t = useText();
  const { filtered } = useShownWarnings();
  const loading = useNavWarnings((s) => s.loading);
  const count = useNavWarnings((s) => s.warnings.length);
  const [isFiltering, setIsFiltering] = useState(false);
  const [open, setOpen] = useState<string | null>(null);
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
      <OnChart />
      {isFiltering && <Filters />}
      <Sources />
      {filtered.length === 0 ? (
        <NoneListed />
      ) : (
        <div className={styles.list}>
          {filtered.map((warning) => (
            <WarningRow
              key={warning.id}
              warning={warning}
              isOpen={open === warning.id}
              onPress={() => setOpen(open === warning.id ? null : warning.id)}
            />
          ))}
        </div>
      )}
    </div>
  );
}

/** The list tells of other waters, too. */
function OnChart() {
  const t = useText();
  const { onChart, news } = useNavWarnings();
  if (onChart?.phase !== 'nothing' && onChart?.phase !== 'failed') return null;
  const known = WARNING_SOURCES.filter(({ id }) => news[id]?.phase === 'ready');
  return (
    <Notice signal="warn" title={t(nav.notHere)}>
      {onChart.phase === 'failed'
        ? t(onChart.reason)
        : known.length > 0 && t(nav.only, { waters: known.map(({ waters }) => t(waters)).join('; ') })}
    </Notice>
  );
}

const AGES: readonly [days: number, label: Text][] = [
  [30, nav.age30],
  [90, nav.age90],
  [365, nav.age365],
  [0, nav.ageAll],
];

function Filters() {
  const t = useText();
  const { ageFiltered } = useShownWarnings();
  const { severityFilter, ageFilter } = useNavWarnings();
  const countOf = (severity: string) => ageFiltered.filter((one) => one.severity === severity).length;
  return (
    <>
      <fieldset className={styles.chips} aria-label={t(nav.severity)}>
        <ChoiceChip chosen={severityFilter === 'all'} onChoose={() => setSeverityFilter('all')}>
          {t(nav.all)} ({ageFiltered.length})
        </ChoiceChip>
        {SEVERITIES.map((severity) => {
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
  const { title, description, severity, source, messageNumber, dateIssued, places, areas } = warning;
  const { icon: Sign, colour, label } = SEVERITY_LOOK[severity];
  const Arrow = isOpen ? ChevronUp : ChevronDown;
  const positions = [...areas.flat(), ...places];
  const [only] = positions;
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
          {only ? (
            <Button
              size="xs"
              onClick={() => (positions.length === 1 ? showPlace(only.lat, only.lng) : showWay(positions))}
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

/** An empty list says why it is empty. */
function NoneListed() {
  const t = useText();
  const { news, warnings } = useNavWarnings();
  const known = Object.values(news);
  if (warnings.length > 0) return <Empty>{t(nav.filtered, { count: warnings.length })}</Empty>;
  if (known.some(({ phase }) => phase === 'loading')) return <Waiting>{t(nav.loading)}</Waiting>;
  const isWhole = known.length > 0 && known.every((one) => one.phase === 'ready' && !one.isOld);
  if (!isWhole) return <Notice signal="warn">{t(nav.unknown)}</Notice>;
  const waters = WARNING_SOURCES.filter(hasAddress).map((source) => t(source.waters));
  return (
    <Empty>
      {t(nav.empty)}
      <div>{t(nav.only, { waters: waters.join('; ') })}</div>
    </Empty>
  );
}

/** A line for each source: its waters, and whether its list is of today. */
function Sources() {
  const t = useText();
  const news = useNavWarnings((s) => s.news);
  const lines = Object.values(news);
  const answering = lines.filter((one) => one.phase === 'ready' && !one.isOld).length;
  const condition = lines.some(({ phase }) => phase === 'loading')
    ? 'starting'
    : answering < lines.length
      ? 'warning'
      : 'connected';
  return (
    <Fold
      head={
        <StateMark condition={condition}>
          {t(nav.sources)} {answering}/{lines.length}
        </StateMark>
      }
    >
      {WARNING_SOURCES.map((source) => (
        <SourceLine key={source.id} source={source} news={news[source.id]} />
      ))}
      <p className={kit.soft}>{t(nav.noneElsewhere)}</p>
    </Fold>
  );
}

const MINUTE_MS = 60_000;

function SourceLine({ source, news }: { source: WarningSource; news: SourceNews | undefined }) {
  const t = useText();
  const now = useNow(MINUTE_MS);
  const tell = (): [Condition, string] => {
    if (!news) return ['off', t(nav.noAddress)];
    if (news.phase === 'loading') return ['starting', t(nav.loading)];
    if (news.phase === 'failed') return ['failed', t(news.reason)];
    const { warnings, fetchedAt, isOld } = news;
    const days = silentDays(warnings, now);
    const words = [
      isOld && t(nav.unreachable),
      t(nav.loaded, { count: warnings.length, age: formatRoughAge(Math.max(0, now - fetchedAt)) }),
      days !== null && t(nav.newest, { count: days }),
    ];
    return [isOld || days !== null ? 'warning' : 'connected', words.filter(Boolean).join(' · ')];
  };
  const [condition, words] = tell();
  return (
    <div className={styles.source}>
      <span>
        {service(source.service).name} · {t(source.waters)}
      </span>
      <span className={kit.soft}>
        <StateMark condition={condition}>{words}</StateMark>
      </span>
    </div>
  );
}
