/*
 * Renders the `otherFiles` of `useGribStack` as rows, or nothing when none of them reaches beyond
 * the present time. The component holds no list of its own: both buttons hand the file object back
 * to the hook, through `showOther` and `removeGribs`. The end time worked out for the filter is
 * also the one that each row displays.
 */
import { Map as MapIcon, X } from 'lucide-react';
import { HOUR_MS } from '../../../common/utcTime';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { dayAndClockText } from '../../core/i18n/times';
import { IconButton } from '../../core/kit/IconButton';
import kit from '../../core/kit/kit.module.css';
import { Row } from '../../core/kit/lists';
import { Section } from '../../core/kit/Panel';
import { Tooltip } from '../../core/kit/Tooltip';
import { useNow } from '../../core/kit/useNow';
import { gribStepValidTimeMs } from './decode/gribFile';
import { useGribStack } from './files/useGribStack';
import gribStyles from './grib.module.css';
import { gribImport } from './texts';

/** The files that were opened before the one on the chart and still warn, to look at, and to remove if the sailor knows one to be wrong. */
export function OtherGribFiles() {
  const t = useText();
  const language = useContentLanguage();
  const now = useNow(HOUR_MS);
  const { otherFiles, showOther, removeGribs } = useGribStack();
  // A file counts until its last step is past, so one with steps at 06:00 and 12:00 is still
  // listed at 11:00 and gone at 12:00. A file without steps gets an end of -Infinity and is left
  // out.
  const files = otherFiles
    .map((file) => ({ file, endMs: Math.max(...file.timeSteps.map(gribStepValidTimeMs)) }))
    .filter(({ endMs }) => endMs > now);
  if (files.length === 0) return null;
  return (
    <Section title={t(gribImport.others)}>
      <p className={kit.note}>{t(gribImport.othersWarn)}</p>
      {files.map(({ file, endMs }, i) => {
        const remove = t(gribImport.remove, { filename: file.filename });
        // Two files can have the same name, so the index is needed to keep the keys distinct.
        return (
          <Row
            key={`${i} ${file.filename}`}
            actions={
              <>
                <IconButton
                  icon={MapIcon}
                  label={t(gribImport.show, { filename: file.filename })}
                  onClick={() => showOther(file)}
                />
                <IconButton icon={X} label={remove} onClick={() => removeGribs([file])} />
              </>
            }
          >
            <div className={gribStyles.file}>
              <Tooltip content={file.filename}>
                <div>{file.filename}</div>
              </Tooltip>
              <span className={kit.soft}>
                {t(gribImport.until, { time: dayAndClockText(endMs, language) })}
              </span>
            </div>
          </Row>
        );
      })}
    </Section>
  );
}
