/*
 * Lets the sailor save a backup file and restore one, and shows how it went. Export and import
 * both go through `run`, which blocks the buttons, waits for the work and turns its outcome into
 * one notice. Collecting, packing, reading and checking the data is left to the functions of
 * `backup`; the error class they throw decides which words the sailor reads. A successful import
 * ends with a reload of the page.
 */
import { Button, FileButton, Group } from '@mantine/core';
import { Download, Upload } from 'lucide-react';
import { useRef, useState } from 'react';
import { errorMessage } from '../../core/i18n/textError';
import { defineTexts, type Message, type Text, useText } from '../../core/i18n/texts';
import { Section } from '../../core/kit/Panel';
import { confirmed } from '../../core/kit/questions';
import { saveFile } from '../../core/kit/saveFile';
import { Notice } from '../../core/kit/signals';
import { markStartSuccessful } from '../failedStarts';
import { backupFile, exportOfflineData, importOfflineData, RefusedBackup, readBackupFile } from './backup';

export const backupTexts = defineTexts({
  backup: ['Backup', 'Sauvegarde'],
  export: ['Export backup', 'Exporter sauvegarde'],
  import: ['Import backup', 'Importer sauvegarde'],
  exportSuccess: ['Backup exported successfully', 'Sauvegarde exportée avec succès'],
  exportError: ['Export failed', 'Échec de l’export'],
  importError: ['Import failed — invalid file format', 'Échec de l’import — format de fichier invalide'],
  notRestored: ['Import failed. Your data are unchanged.', 'Échec de l’import. Vos données sont inchangées.'],
  because: ['Reason: {{reason}}', 'Cause : {{reason}}'],
  replaceTitle: ['Replace your data with the backup?', 'Remplacer vos données par la sauvegarde ?'],
  replaceBody: [
    'The routes, harbours, polar and settings of the backup take the place of yours. Its logbook entries are added to yours.',
    'Les routes, ports, polaire et réglages de la sauvegarde remplaceront les vôtres. Ses entrées de journal s’ajouteront aux vôtres.',
  ],
  replace: ['Restore the backup', 'Restaurer la sauvegarde'],
  keep: ['Keep my data', 'Garder mes données'],
  contents: [
    'Routes, settings, logbook, conversations and the forecast, without your charts, GRIB files and keys of outside services.',
    'Routes, réglages, journal de bord, conversations et prévision, sans vos cartes, vos fichiers GRIB ni vos clés des services extérieurs.',
  ],
});

/** What the sailor is told about an error; null for errors of the browser, whose messages help nobody. */
function reasonOf(error: unknown): Message | null {
  // Either a plain string or a translatable message; the type decides below whether it is worth
  // showing.
  const reason = errorMessage(error);
  // The text of a refused backup is a full sentence for the sailor, so it is shown without
  // "Reason:" before it.
  if (error instanceof RefusedBackup) return reason;
  // With null the notice has only its title. A translatable message is put into the gap of
  // `because`, as a message within a message.
  return typeof reason === 'string' ? null : { text: backupTexts.because, values: { reason } };
}

/** The buttons that save the user's data in a backup file, and restore them from one. */
export function BackupButtons() {
  const t = useText();
  const reset = useRef<() => void>(null);
  // True only while `run` works. The question before an import is asked earlier, while the buttons
  // are still enabled.
  const [busy, setBusy] = useState(false);
  // Keeps texts rather than translated strings: they are translated on rendering, so a shown
  // notice follows a change of language.
  const [result, setResult] = useState<{
    signal: 'good' | 'danger';
    text: Text;
    reason?: Message | null;
  } | null>(null);

  // A failure of `work` ends here as a notice, so callers need no `catch` and the buttons are
  // enabled again either way. The notice of the run before stays until the new one has ended.
  async function run(work: () => Promise<void>, success: Text, failureOf: (error: unknown) => Text) {
    setBusy(true);
    try {
      await work();
      setResult({ signal: 'good', text: success });
    } catch (error) {
      console.error('[backup]', error);
      setResult({ signal: 'danger', text: failureOf(error), reason: reasonOf(error) });
    }
    setBusy(false);
  }

  const exportFile = () =>
    run(
      async () => {
        const backup = await exportOfflineData();
        // The first ten characters of the ISO time are the day in UTC, so around midnight the name
        // can differ from the local date.
        const name = `brivanta-backup-${backup.exportedAt.slice(0, 10)}.json.gz`;
        const isSaved = await saveFile(name, 'application/gzip', await backupFile(backup));
        // `saveFile` reports an unsaved file by its result, not by throwing. Without this line the
        // success notice would appear for a file that doesn't exist.
        if (!isSaved) throw new Error(`${name} was not saved`);
      },
      backupTexts.exportSuccess,
      () => backupTexts.exportError,
    );
  async function importFile(file: File | null) {
    reset.current?.(); // so that the same file can be chosen again
    if (!file) return;
    // Asked before the file is read, so a damaged file is refused only after the sailor has
    // agreed.
    const isConfirmed = await confirmed({
      title: t(backupTexts.replaceTitle),
      body: t(backupTexts.replaceBody),
      action: t(backupTexts.replace),
      refusal: t(backupTexts.keep),
      destroys: true,
    });
    if (!isConfirmed) return;
    // Errors about the file itself are `RefusedBackup` and give "invalid file format". Any other
    // error comes from the restore and gives the text that the data are unchanged.
    await run(
      async () => {
        markStartSuccessful();
        await importOfflineData(await readBackupFile(file));
        // Reached only if the restore has succeeded. After a failure the page goes on with the
        // state it has.
        location.reload();
      },
      backupTexts.import,
      (error) => (error instanceof RefusedBackup ? backupTexts.importError : backupTexts.notRestored),
    );
  }

  return (
    <Section title={t(backupTexts.backup)} note={t(backupTexts.contents)}>
      <Group gap="sm" mb="sm">
        <Button leftSection={<Download size={16} />} disabled={busy} onClick={exportFile}>
          {t(backupTexts.export)}
        </Button>
        <FileButton accept=".json,.gz" resetRef={reset} onChange={importFile}>
          {(props) => (
            <Button {...props} leftSection={<Upload size={16} />} disabled={busy}>
              {t(backupTexts.import)}
            </Button>
          )}
        </FileButton>
      </Group>
      {result && (
        <Notice signal={result.signal} title={t(result.text)}>
          {result.reason && t(result.reason)}
        </Notice>
      )}
    </Section>
  );
}
