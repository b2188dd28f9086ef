/*
 * Brings in GRIB files from a file picker, a web address or a watched folder. Picked files and
 * downloads run through `useGribJob`, so their progress and failures appear in GribJobStatus and
 * not here. The watched folder has its own state and shows its own problems. An address is checked
 * before the job starts, so a malformed one is marked at the field and never becomes a failed job.
 */
import { Button, FileButton, TextInput } from '@mantine/core';
import { FileUp, FolderSearch, Link } from 'lucide-react';
import { type FormEvent, useRef, useState } from 'react';
import { errorMessage, TextError } from '../../core/i18n/textError';
import { useText } from '../../core/i18n/texts';
import kit from '../../core/kit/kit.module.css';
import { Notice, StateMark } from '../../core/kit/signals';
import { Tooltip } from '../../core/kit/Tooltip';
import styles from '../weather.module.css';
import { fetchGribFromUrl, type GribFetchProgress } from './download/fetchGribFromUrl';
import { useGribFolderWatch } from './files/useGribFolderWatch';
import { useGribJob } from './files/useGribJob';
import { gribImport } from './texts';

/**
 * Narrows what the picker offers. It is no check of the content, and browsers let the user choose
 * other files too.
 */
const ACCEPT = '.grb,.grib,.grib2,.grb2';

/** Opens GRIB files of this computer. With `isMerged` they are merged into the file in use, otherwise they replace it. */
export function GribFileImportButton({ isMerged }: { isMerged?: boolean }) {
  const t = useText();
  const openGribFiles = useGribJob((s) => s.openGribFiles);
  // FileButton puts its reset function here. It is null until then, hence the optional call.
  const reset = useRef<() => void>(null);
  const open = async (files: File[]) => {
    reset.current?.(); // otherwise the same file can't be picked again
    // An empty selection must not reach the job, because without `isMerged` opening files replaces
    // the one in use.
    if (files.length > 0) await openGribFiles(files, isMerged);
  };
  return (
    <FileButton accept={ACCEPT} multiple onChange={open} resetRef={reset}>
      {(props) => (
        <Tooltip content={t(gribImport.importHint)}>
          <Button leftSection={<FileUp size={16} />} {...props}>
            {t(isMerged ? gribImport.mergeAdd : gribImport.importFile)}
          </Button>
        </Tooltip>
      )}
    </FileButton>
  );
}

/** Downloads a GRIB file from a web address. */
function GribUrlField() {
  const t = useText();
  const [address, setAddress] = useState('');
  const [isInvalid, setInvalid] = useState(false);
  const fetchGrib = useGribJob((s) => s.fetchGrib);
  const isBusy = useGribJob((s) => s.job.phase === 'busy');
  const submit = (event: FormEvent) => {
    // Without this the browser would submit the form itself and load the page anew.
    event.preventDefault();
    const url = address.trim();
    if (!url) return;
    const isWeb = URL.canParse(url) && /^https?:$/.test(new URL(url).protocol);
    // Set on both outcomes, so a valid address also clears the error of an earlier attempt.
    setInvalid(!isWeb);
    if (isWeb) fetchGrib(gribImport.connecting, (signal, report) => fetchAddress(url, signal, report));
  };
  const fetchAddress = async (
    url: string,
    signal: AbortSignal,
    report: (text: typeof gribImport.received, values: { kilobytes: number }, percent: number) => void,
  ) => {
    // Converts bytes to units of 1024: 1,536,000 loaded shows as 1500. Where the percentage is
    // unknown the bar stays at 0 and only the amount grows.
    const onProgress = ({ loaded, percent }: GribFetchProgress) =>
      report(gribImport.received, { kilobytes: Math.round(loaded / 1024) }, percent ?? 0);
    // Wraps the failure in a translatable text that keeps the original message, so that the job
    // can show it in the user's language.
    const file = await fetchGribFromUrl(url, onProgress, signal).catch((error) => {
      throw new TextError(gribImport.downloadFailed, { message: errorMessage(error) });
    });
    return { file, missingHours: [] };
  };
  return (
    <form onSubmit={submit} className={styles.choices}>
      <TextInput
        style={{ flex: 1 }}
        label={t(gribImport.fetchFromUrl)}
        description={t(gribImport.urlHint)}
        placeholder="https://..."
        value={address}
        disabled={isBusy}
        error={isInvalid && t(gribImport.invalidUrl)}
        onChange={(event) => setAddress(event.currentTarget.value)}
      />
      <Button
        type="submit"
        style={{ alignSelf: 'flex-end' }}
        leftSection={<Link size={16} />}
        disabled={isBusy || !address.trim()}
      >
        {t(gribImport.fetch)}
      </Button>
    </form>
  );
}

/** Watches a folder for new GRIB files. Also shown beside a file in use, so that watching can be stopped there. */
export function GribFolderWatch() {
  const t = useText();
  // A null `folderName` means that no folder is watched, and it decides which button appears. The
  // last import and the problem are shown in either case, so they can remain visible after
  // watching stops.
  const { folderName, lastImported, problem, startWatching, stopWatching } = useGribFolderWatch();
  return (
    <>
      <div className={styles.choices}>
        {folderName === null ? (
          <Button leftSection={<FolderSearch size={16} />} onClick={startWatching}>
            {t(gribImport.watchFolder)}
          </Button>
        ) : (
          <>
            <StateMark condition="connected">{t(gribImport.watching, { folder: folderName })}</StateMark>
            <Button size="xs" onClick={stopWatching}>
              {t(gribImport.stopWatching)}
            </Button>
          </>
        )}
        {lastImported && <span className={kit.soft}>{t(gribImport.imported, { file: lastImported })}</span>}
      </div>
      {problem && <Notice signal="warn">{t(problem)}</Notice>}
    </>
  );
}

/** Ways to import GRIB files: from this computer, from a web address, from a watched folder. */
export function GribImportSection() {
  // The button gets no `isMerged` here, so files opened from this section replace the one in use.
  return (
    <div className={styles.rows}>
      <div className={styles.choices}>
        <GribFileImportButton />
      </div>
      <GribUrlField />
      <GribFolderWatch />
    </div>
  );
}
