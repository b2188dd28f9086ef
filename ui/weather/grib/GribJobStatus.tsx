/*
 * Shows the one job that downloads and imports share, whichever section started it. The phases
 * exclude each other: busy gives a bar that can be cancelled, failed lists the reasons, and done
 * speaks up only if hours are missing.
 */
import { useText } from '../../core/i18n/texts';
import { Busy } from '../../core/kit/Busy';
import { Failed } from '../../core/kit/phases';
import { Notice } from '../../core/kit/signals';
import styles from '../weather.module.css';
import { useGribJob } from './files/useGribJob';
import { gribDownload, gribImport } from './texts';

/** The progress or failure of the present download or import. */
export function GribJobStatus() {
  const t = useText();
  const job = useGribJob((s) => s.job);
  const cancel = useGribJob((s) => s.cancel);
  if (job.phase === 'busy') {
    const text = t(job.text, job.values);
    return (
      <div role="status" className={styles.busy}>
        {text}
        <Busy percent={job.percent} label={text} onCancel={cancel} />
      </div>
    );
  }
  if (job.phase === 'failed') {
    return (
      <Failed title={t(gribImport.failed)}>
        {job.reasons.map((reason, i) => (
          <div key={i}>{t(reason)}</div>
        ))}
      </Failed>
    );
  }
  // Missing hours 6 and 9 give the count 2 and the text "6, 9". A complete result falls through to
  // null.
  if (job.phase === 'done' && job.missingHours.length > 0) {
    const values = { count: job.missingHours.length, hours: job.missingHours.join(', ') };
    return <Notice signal="warn">{t(gribDownload.missing, values)}</Notice>;
  }
  return null;
}
