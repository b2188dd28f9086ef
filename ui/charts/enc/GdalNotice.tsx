import { Code } from '@mantine/core';
import { useText } from '../../core/i18n/texts';
import { Notice } from '../../core/kit/signals';
import { SYSTEM } from '../../core/system';
import { gdal, gdalHelp } from './gdalTexts';

/** The command that installs GDAL. On Windows there is an installer instead. */
const GDAL_COMMANDS = { linux: 'sudo apt install gdal-bin', macos: 'brew install gdal', windows: null };
const OSGEO4W = 'https://trac.osgeo.org/osgeo4w/';

/** Explains how to install GDAL, which the host needs to read the cells of electronic charts. */
export function GdalNotice() {
  const t = useText();
  const command = GDAL_COMMANDS[SYSTEM];
  return (
    <Notice signal="warn" title={t(gdal.missing)}>
      <p>{t(gdalHelp[SYSTEM])}</p>
      {command ? (
        <Code block tabIndex={0}>
          {command}
        </Code>
      ) : (
        <a href={OSGEO4W} target="_blank" rel="noreferrer">
          {t(gdal.installer)}
        </a>
      )}
    </Notice>
  );
}
