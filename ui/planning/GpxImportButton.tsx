import { Button, FileButton } from '@mantine/core';
import { FileUp } from 'lucide-react';
import { useRef, useState } from 'react';
import { useText } from '../core/i18n/texts';
import { Tooltip } from '../core/kit/Tooltip';
import { reportProblem } from '../core/store/problems';
import { readGpxFile } from './readGpxClient';
import { gpx } from './texts';
import { useUserRoutes } from './useUserRoutes';

/** Takes the routes of a GPX file over; the first of them becomes the active one. */
export function GpxImportButton() {
  const t = useText();
  const reset = useRef<() => void>(null);
  const [reading, setReading] = useState(false);

  async function take(file: File | null) {
    reset.current?.(); // so that the same file can be chosen again
    if (!file) return;
    setReading(true);
    const routes = await readGpxFile(file).catch(() => []);
    setReading(false);
    if (routes.length === 0) {
      reportProblem({ id: 'gpx', text: gpx.nothingFound, values: { file: file.name } });
    }
    const { importRoute, setActiveRouteId } = useUserRoutes.getState();
    const [first] = routes.map(({ name, waypoints }) => importRoute(name, waypoints));
    if (first) setActiveRouteId(first);
  }

  return (
    <FileButton accept=".gpx" resetRef={reset} onChange={take}>
      {(props) => (
        <Tooltip content={t(gpx.importGpxFile)}>
          <Button {...props} size="xs" loading={reading} leftSection={<FileUp size={14} aria-hidden />}>
            {t(gpx.importGpx)}
          </Button>
        </Tooltip>
      )}
    </FileButton>
  );
}
