/*
 * Gathers the ways to get a GRIB file in an accordion that opens on the download. The bounds are
 * handed on to the sections that work for an area; import and cache do without them. Closed panels
 * are unmounted, so what a section keeps in its own state, such as a typed address, is lost on
 * closing, while the job in `useGribJob` lives outside the panels.
 */
import { Accordion } from '@mantine/core';
import type { Box } from '../../../common/sphere';
import { useText } from '../../core/i18n/texts';
import { GribBudgetSection } from './GribBudgetSection';
import { GribCacheSection } from './GribCacheSection';
import { GribDownloadSection } from './GribDownloadSection';
import { GribImportSection } from './GribImportSection';
import { SailDocsRequestSection } from './GribMail';
import { gribBudget, gribFiles, gribImport, gribMail } from './texts';

/** All ways to get a GRIB file: download, import, the cache and e-mail, with an estimate of a download's time and price. */
export function GribSources({ bounds }: { bounds: Box | null }) {
  const t = useText();
  // The ids link each control to its panel, so they must be unique, and one of them has to equal
  // the accordion's `defaultValue`.
  const sections = [
    { id: 'download', title: gribImport.sectionDownload, view: <GribDownloadSection bounds={bounds} /> },
    { id: 'import', title: gribImport.sectionImport, view: <GribImportSection /> },
    { id: 'files', title: gribFiles.title, view: <GribCacheSection /> },
    { id: 'mail', title: gribMail.title, view: <SailDocsRequestSection bounds={bounds} /> },
    { id: 'budget', title: gribBudget.title, view: <GribBudgetSection bounds={bounds} /> },
  ];
  return (
    <Accordion
      defaultValue="download"
      keepMounted={false}
      styles={{
        item: { borderColor: 'var(--line)' },
        control: { paddingInline: 0 },
        label: { fontWeight: 700 },
        content: { paddingInline: 0 },
      }}
    >
      {sections.map(({ id, title, view }) => (
        <Accordion.Item key={id} value={id}>
          <Accordion.Control>{t(title)}</Accordion.Control>
          <Accordion.Panel>{view}</Accordion.Panel>
        </Accordion.Item>
      ))}
    </Accordion>
  );
}
