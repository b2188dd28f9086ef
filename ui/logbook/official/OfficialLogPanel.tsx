import { Button } from '@mantine/core';
import { BookText, Plus, Ship } from 'lucide-react';
import { useEffect, useState } from 'react';
import { useText } from '../../core/i18n/texts';
import { IconButton } from '../../core/kit/IconButton';
import kit from '../../core/kit/kit.module.css';
import { Empty, Failed, Waiting } from '../../core/kit/phases';
import { loadOfficialLogVessel, saveOfficialLogVessel, type VesselInfo } from '../../onboard/ship/vesselInfo';
import { NewDavivuForm } from './DavivuForms';
import { DavivuSection } from './DavivuSection';
import styles from './officialLog.module.css';
import { createOfficialLogSession } from './officialLogStore';
import { officialLog as texts } from './texts';
import { useOfficialLog } from './useOfficialLog';
import { closeForm, drafts, openForm, submitForm, useOpenForm } from './useOpenForm';
import { VesselInfoForm } from './VesselInfoForm';

/** The tab "Official": the logbook that the crew writes for the authorities. The code calls a voyage a "davivu". */
export function OfficialLogPanel() {
  const t = useText();
  const [vessel, setVessel] = useState(loadOfficialLogVessel);
  const openKind = useOpenForm((s) => s.form?.kind);
  const isVesselOpen = openKind === 'vessel';
  return (
    <div className={styles.panel}>
      <div className={kit.titleLine}>
        <h2>{t(texts.title)}</h2>
        <IconButton
          icon={Ship}
          size={36}
          label={t(texts.vesselInfo)}
          aria-pressed={isVesselOpen}
          onClick={() => openForm(isVesselOpen ? null : { kind: 'vessel' })}
        />
        <Button leftSection={<Plus size={16} aria-hidden />} onClick={() => openForm({ kind: 'davivu' })}>
          {t(texts.newDavivu)}
        </Button>
      </div>
      {isVesselOpen ? (
        <VesselInfoForm
          vessel={vessel}
          onSave={(changed) => {
            if (!saveOfficialLogVessel(changed)) return;
            setVessel(changed);
            closeForm();
          }}
          onCancel={closeForm}
        />
      ) : (
        <VesselLine vessel={vessel} />
      )}
      {openKind === 'davivu' && (
        <NewDavivuForm
          onSubmit={(port, date) => submitForm(() => createOfficialLogSession(vessel, port, date))}
          onCancel={closeForm}
        />
      )}
      <Davivus />
    </div>
  );
}

/** The boat and its crew in a line. */
function VesselLine({ vessel: { name, registration, skipper, crew } }: { vessel: VesselInfo }) {
  const t = useText();
  if (!name) return null;
  return (
    <div className={kit.note}>
      {[name, registration, skipper].filter(Boolean).join(' — ')}{' '}
      {crew.length > 0 && t(texts.crewCount, { count: crew.length })}
    </div>
  );
}

/** All voyages. One is expanded: at first that with the open form, otherwise the newest. */
function Davivus() {
  const t = useText();
  const { sessions, hasFailed, load } = useOfficialLog();
  /** Id of the expanded voyage; null if all are folded. While it is undefined, the newest is expanded. */
  const [chosenId, setChosenId] = useState<string | null | undefined>(() => {
    const { form } = useOpenForm.getState();
    return form && 'sessionId' in form ? form.sessionId : undefined;
  });
  useEffect(() => void load(), [load]);
  if (hasFailed) return <Failed title={t(texts.failed)} onRetry={load} />;
  if (!sessions) return <Waiting>{t(texts.reading)}</Waiting>;
  if (sessions.length === 0) return <Empty icon={BookText}>{t(texts.empty)}</Empty>;
  const expandedId = chosenId === undefined ? sessions[0]?.id : chosenId;
  return sessions.map((session) => {
    const isExpanded = session.id === expandedId;
    return (
      <DavivuSection
        key={session.id}
        session={session}
        isExpanded={isExpanded}
        onToggle={() => {
          drafts.clear(); // a form in a folded voyage begins empty when it is expanded again
          setChosenId(isExpanded ? null : session.id);
        }}
      />
    );
  });
}
