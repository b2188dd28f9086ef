import { Button, Group } from '@mantine/core';
import { ChevronDown, ChevronUp, FileDown, Globe, Radio } from 'lucide-react';
import { useState } from 'react';
import { useText } from '../../core/i18n/texts';
import kit from '../../core/kit/kit.module.css';
import { Section } from '../../core/kit/Panel';
import styles from '../planning.module.css';
import type { CalculatedRoute } from '../routes/userRoute';
import { activeRoute, useUserRoutes } from '../routes/useUserRoutes';
import { PlotterPanel } from './PlotterPanel';
import type { RouteToExport } from './plotterGpx';
import { CHARTPLOTTER_EXPORTS, exportRouteGpx, exportRouteKml } from './routeExports';
import { routeToExport } from './routeToExport';
import { routeStats } from './texts';

/** Saves the active route as a file, or sends it to a plotter. */
export function RouteExport({ route }: { route: CalculatedRoute }) {
  const t = useText();
  const [isChoosingPlotter, setChoosingPlotter] = useState(false);
  const [isSendingOpen, setSendingOpen] = useState(true);
  const prepare = async () => {
    const active = activeRoute(useUserRoutes.getState());
    return active && routeToExport(active);
  };
  const save = async (write: (route: RouteToExport) => Promise<unknown>) => {
    const exported = await prepare();
    if (exported) await write(exported);
  };
  return (
    <Section title={t(routeStats.exports)}>
      <Group gap="sm" mb="sm">
        <Button leftSection={<FileDown size={16} aria-hidden />} onClick={() => save(exportRouteGpx)}>
          {t(routeStats.exportGpx)}
        </Button>
        <Button leftSection={<Globe size={16} aria-hidden />} onClick={() => save(exportRouteKml)}>
          {t(routeStats.exportKml)}
        </Button>
        <Button
          rightSection={
            isChoosingPlotter ? <ChevronUp size={16} aria-hidden /> : <ChevronDown size={16} aria-hidden />
          }
          aria-expanded={isChoosingPlotter}
          onClick={() => setChoosingPlotter(!isChoosingPlotter)}
        >
          {t(routeStats.exportChartplotter)}
        </Button>
        <Button
          leftSection={<Radio size={16} aria-hidden />}
          aria-expanded={isSendingOpen}
          onClick={() => setSendingOpen(!isSendingOpen)}
        >
          {t(routeStats.sendToAxiom)}
        </Button>
      </Group>
      {isChoosingPlotter && (
        <div className={styles.exports}>
          {CHARTPLOTTER_EXPORTS.map((plotter) => (
            <button
              key={plotter.id}
              type="button"
              className={styles.export}
              onClick={() => save(plotter.export)}
            >
              <b>{t(plotter.label)}</b>
              <span className={kit.soft}>{t(plotter.desc)}</span>
            </button>
          ))}
        </div>
      )}
      {isSendingOpen && <PlotterPanel route={route} prepare={prepare} />}
    </Section>
  );
}
