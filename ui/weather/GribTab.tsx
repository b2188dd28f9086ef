import { ActionIcon } from '@mantine/core';
import { FileDown, X } from 'lucide-react';
import { useText } from '../core/i18n/texts';
import { Row } from '../core/kit/lists';
import { Empty } from '../core/kit/phases';
import { Tooltip } from '../core/kit/Tooltip';
import { useGribStack } from './grib/useGribStack';
import { weather } from './texts';
import { ViewChoice } from './ViewChoice';
import styles from './weather.module.css';

/** The forecast file in use. */
export function GribTab() {
  const t = useText();
  const { gribFile, clearGribs } = useGribStack();
  if (!gribFile) return <Empty icon={FileDown}>{t(weather.noGrib)}</Empty>;
  const known = gribFile.parameters.filter((name) => name !== 'unknown');
  return (
    <>
      <Row
        actions={
          <Tooltip content={t(weather.gribClear)}>
            <ActionIcon aria-label={t(weather.gribClear)} onClick={clearGribs}>
              <X size={16} />
            </ActionIcon>
          </Tooltip>
        }
      >
        {gribFile.filename}
      </Row>
      <ViewChoice />
      <span className={styles.soft}>
        {t(weather.gribSteps, { count: gribFile.timeSteps.length })} · {known.join(', ')}
      </span>
      <span className={styles.soft}>{t(weather.sourceGrib)}</span>
    </>
  );
}
