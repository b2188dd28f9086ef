import { Button, FileButton } from '@mantine/core';
import { FileUp } from 'lucide-react';
import { useRef, useState } from 'react';
import { useText } from '../../core/i18n/texts';
import { Tooltip } from '../../core/kit/Tooltip';
import { gpx } from '../routes/texts';
import { importGpxFile } from './importGpxFile';

/** Lets the sailor choose a GPX file, and imports its routes. */
export function GpxImportButton() {
  const t = useText();
  const reset = useRef<() => void>(null);
  const [isReading, setReading] = useState(false);

  async function importFile(file: File | null) {
    reset.current?.(); // so that the same file can be chosen again
    if (!file) return;
    setReading(true);
    await importGpxFile(file);
    setReading(false);
  }

  return (
    <FileButton accept=".gpx" resetRef={reset} onChange={importFile}>
      {(props) => (
        <Tooltip content={t(gpx.importGpxFile)}>
          <Button {...props} size="xs" loading={isReading} leftSection={<FileUp size={14} aria-hidden />}>
            {t(gpx.importGpx)}
          </Button>
        </Tooltip>
      )}
    </FileButton>
  );
}
