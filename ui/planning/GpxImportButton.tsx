import { Button, FileButton } from '@mantine/core';
import { FileUp } from 'lucide-react';
import { useRef, useState } from 'react';
import { useText } from '../core/i18n/texts';
import { Notice } from '../core/kit/signals';
import { Tooltip } from '../core/kit/Tooltip';
import { readGpxFile } from './readGpxClient';
import { gpx } from './texts';
import { useUserRoutes } from './useUserRoutes';

/** Takes the routes of a GPX file over; the first of them becomes the active one. */
export function GpxImportButton() {
  const t = useText();
  const reset = useRef<() => void>(null);
  const [reading, setReading] = useState(false);
  const [unusable, setUnusable] = useState<string | null>(null);

  async function take(file: File | null) {
    reset.current?.(); // so that the same file can be chosen again
    if (!file) return;
    setReading(true);
    const routes = await readGpxFile(file).catch(() => []);
    setReading(false);
    setUnusable(routes.length === 0 ? file.name : null);
    const { importRoute, setActiveRouteId } = useUserRoutes.getState();
    const [first] = routes.map(({ name, waypoints }) => importRoute(name, waypoints));
    if (first) setActiveRouteId(first);
  }

  return (
    <div>
      <FileButton accept=".gpx" resetRef={reset} onChange={take}>
        {(props) => (
          <Tooltip content={t(gpx.importGpxFile)}>
            <Button {...props} loading={reading} leftSection={<FileUp size={16} aria-hidden />}>
              {t(gpx.importGpx)}
            </Button>
          </Tooltip>
        )}
      </FileButton>
      {unusable && (
        <div style={{ marginTop: 8 }}>
          <Notice signal="warn">{t(gpx.nothingFound, { file: unusable })}</Notice>
        </div>
      )}
    </div>
  );
}
