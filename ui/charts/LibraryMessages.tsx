import { CloseButton } from '@mantine/core';
import { useText } from '../core/i18n/texts';
import { Busy } from '../core/kit/Busy';
import kit from '../core/kit/kit.module.css';
import { Notice } from '../core/kit/signals';
import { common } from '../core/kit/texts';
import styles from './charts.module.css';
import { config } from './chartTexts';
import { mbtilesPhase } from './texts';
import { useChartLibrary } from './useChartLibrary';

/** The progress of the file that is being imported. */
export function ImportProgress() {
  const t = useText();
  const importing = useChartLibrary((s) => s.importing);
  if (!importing) return null;
  const { current, total, name, progress } = importing;
  const file = total > 1 ? `${t(config.mbtilesFileProgress, { current, total })} — ${name}` : name;
  const phase = progress ? t(mbtilesPhase[progress.phase]) : '';
  return (
    <div role="status">
      <div>{file}</div>
      {progress && (
        <>
          <div className={kit.soft}>{phase}</div>
          <Busy label={phase} percent={progress.total && (progress.current / progress.total) * 100} />
        </>
      )}
    </div>
  );
}

/** The result of a folder scan: how many charts were added, and which files were refused. */
export function ScanResult() {
  const t = useText();
  const scan = useChartLibrary((s) => s.scan);
  if (scan.phase !== 'done') return null;
  const { added, skipped, root, refused } = scan;
  const close = <CloseButton aria-label={t(common.close)} onClick={useChartLibrary.getState().closeScan} />;
  return (
    <Notice
      signal={refused.length > 0 ? 'warn' : 'good'}
      title={t(config.mbtilesScanDone, { added, skipped })}
      action={close}
    >
      <div className={styles.small}>{root}</div>
      {refused.length > 0 && (
        <>
          {t(config.mbtilesScanRefused, { count: refused.length })}
          <ul className={`${styles.refused} ${styles.small}`}>
            {refused.map(({ filePath, reason }) => (
              <li key={filePath}>
                {filePath} <span className={kit.soft}>{t(reason)}</span>
              </li>
            ))}
          </ul>
        </>
      )}
    </Notice>
  );
}

/** What has gone wrong since the last import or scan began, deletions included. */
export function LibraryFailures() {
  const t = useText();
  const failures = useChartLibrary((s) => s.failures);
  if (failures.length === 0) return null;
  return (
    <Notice signal="danger">
      {failures.map((reason, i) => (
        <div key={i}>{t(reason)}</div>
      ))}
    </Notice>
  );
}
