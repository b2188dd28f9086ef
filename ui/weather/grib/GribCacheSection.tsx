/*
 * Lists the cached GRIB files and lets the user load or delete them. The section reads the list
 * again when it mounts, goes through the loading and failed phases, and then leaves out the
 * entries that `useGribStack` already holds among its other files. Each remaining entry becomes a
 * row that imports its file into the stack or deletes it from the cache. Expiry and tags are
 * derived from the entry while the row renders.
 */
import { Button } from '@mantine/core';
import { FolderOpen, Trash2 } from 'lucide-react';
import { useEffect, useState } from 'react';
import { formatDate } from '../../core/i18n/format';
import { useText } from '../../core/i18n/texts';
import { formatBytes } from '../../core/kit/formatBytes';
import { IconButton } from '../../core/kit/IconButton';
import kit from '../../core/kit/kit.module.css';
import { Row } from '../../core/kit/lists';
import { Empty, Failed, Waiting } from '../../core/kit/phases';
import { Chip } from '../../core/kit/signals';
import { Tooltip } from '../../core/kit/Tooltip';
import styles from '../weather.module.css';
import { type GribCacheEntry, isGribExpired } from './files/gribCache';
import { useGribCache } from './files/useGribCache';
import { useGribJob } from './files/useGribJob';
import { isEntryOf, useGribStack } from './files/useGribStack';
import gribStyles from './grib.module.css';
import { gribFiles } from './texts';

/** Possible tags of a file. It has a tag if the name of one of its parameters contains the word after the colon. */
const TAGS = { wind: 'wind_u', press: 'pressure', waves: 'wave', swell: 'swell' };

/** The GRIB files cached on this computer, to load or delete. Those that still warn are in the list of the earlier files. */
export function GribCacheSection() {
  const t = useText();
  const { list, refreshCache, deleteEntries } = useGribCache();
  const otherFiles = useGribStack((s) => s.otherFiles);
  // Runs on mount. GribSources unmounts closed panels, so opening the panel again also reads the
  // cache again.
  useEffect(() => {
    refreshCache();
  }, [refreshCache]);
  // The loading and failed phases have to be dealt with first, since the entries are read from the
  // list below.
  if (list.phase === 'loading') return <Waiting lines={2}>{t(gribFiles.loading)}</Waiting>;
  if (list.phase === 'failed') {
    return (
      <Failed title={t(gribFiles.failed)} onRetry={refreshCache}>
        {t(list.reason)}
      </Failed>
    );
  }
  const isInUse = isEntryOf(otherFiles);
  // The count, the total size and the button that clears the list all work on this filtered list.
  // Clearing therefore leaves alone the files that are shown among the earlier ones.
  const entries = list.entries.filter((entry) => !isInUse(entry));
  // Also reached when the cache has files but each of them is in the other list.
  if (entries.length === 0) return <Empty>{t(gribFiles.empty)}</Empty>;
  const size = formatBytes(entries.reduce((total, entry) => total + entry.size, 0));
  return (
    <div className={styles.rows}>
      <div className={styles.choices}>
        <span className={kit.soft}>{t(gribFiles.summary, { count: entries.length, size })}</span>
        <span className={styles.spacer} />
        <Button size="xs" onClick={() => deleteEntries(entries)}>
          {t(gribFiles.clear)}
        </Button>
      </div>
      <div>
        {entries.map((entry) => (
          <CachedFile key={entry.id} entry={entry} />
        ))}
      </div>
    </div>
  );
}

function CachedFile({ entry }: { entry: GribCacheEntry }) {
  const t = useText();
  // Reads the action without subscribing, so a change in the cache store does not by itself render
  // every row again.
  const { deleteEntries } = useGribCache.getState();
  const importCached = useGribStack((s) => s.importCached);
  const endJob = useGribJob((s) => s.cancel);
  const [isLoading, setLoading] = useState(false);
  const { filename, parameters, referenceTime, timeStepCount, size } = entry;
  // The load button stays disabled until the import is over, so a second click can't start the
  // same import twice. The job is ended before the import begins, so that its status doesn't stand
  // beside the newly loaded file.
  const load = async () => {
    setLoading(true);
    endJob(); // a download in progress, or its failure, no longer matters
    await importCached(entry);
    setLoading(false);
  };
  const expired = isGribExpired(entry, Date.now());
  const run = formatDate(referenceTime, {
    month: 'short',
    day: 'numeric',
    hour: '2-digit',
    minute: '2-digit',
    timeZone: 'UTC',
    timeZoneName: 'short', // model runs are always named in UTC
  });
  // Parameters `wind_u` and `pressure` give the tags "wind" and "press". The warning about missing
  // wind tests for the same word as the wind tag, so a row shows one or the other, never both.
  const tags = Object.entries(TAGS).filter(([, word]) => parameters.some((name) => name.includes(word)));
  return (
    <Row
      actions={
        <>
          <IconButton
            icon={FolderOpen}
            label={t(gribFiles.load, { filename })}
            disabled={isLoading}
            onClick={load}
          />
          <IconButton
            icon={Trash2}
            label={t(gribFiles.delete, { filename })}
            onClick={() => deleteEntries([entry])}
          />
        </>
      }
    >
      <div className={gribStyles.file} data-expired={expired || undefined}>
        <Tooltip content={filename}>
          <div>{filename}</div>
        </Tooltip>
        <span className={kit.soft}>
          {run} · {t(gribFiles.steps, { count: timeStepCount })} · {formatBytes(size)}
        </span>
        {expired && <span className={gribStyles.expired}> {t(gribFiles.expired)}</span>}
        <div className={gribStyles.tags}>
          {tags.map(([tag]) => (
            <Chip key={tag}>{tag}</Chip>
          ))}
          {!parameters.some((name) => name.includes('wind_u')) && (
            <Chip signal="warn">{t(gribFiles.noWind)}</Chip>
          )}
        </div>
      </div>
    </Row>
  );
}
