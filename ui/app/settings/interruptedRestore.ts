import { serialQueue } from '../../../common/serialQueue';
import { defineTexts } from '../../core/i18n/texts';
import { showTab } from '../../core/session/useSidebar';
import { reportProblem, useProblems } from '../../core/store/problems';
import { flushSecondCopy, readText, removeText, writeText } from '../../core/store/smallStore';
import { transientKey } from '../../core/store/storedValue';

const texts = defineTexts({
  interrupted: [
    'A backup may have been restored only in part, because Brivanta was interrupted. Restore it again.',
    'Une sauvegarde n’a peut-être été restaurée qu’en partie, car Brivanta a été interrompu. Restaurez-la de nouveau.',
  ],
  backup: ['Backup', 'Sauvegarde'],
});

/** Stored while a backup is being restored. If it is there at a start, that was interrupted, as by a power cut. */
export const RESTORE_MARK = transientKey('brivanta-restoring');

/** Resolves when the mark is on the disk. The browser itself writes it there only seconds later. */
export async function markRestore(): Promise<void> {
  writeText(RESTORE_MARK, 'true');
  await flushSecondCopy();
}

export const unmarkRestore = () => removeText(RESTORE_MARK);

/** Runs `work` while no other window restores a backup. The browser releases the lock of a window that has crashed. */
export const withRestoreLock = serialQueue(RESTORE_MARK);

/** Tells the sailor at the start that a backup was restored only in part, unless another window is restoring it now. */
export function reportInterruptedRestore(): () => void {
  const report = async () => {
    if (readText(RESTORE_MARK) === null) return;
    const action = { label: texts.backup, run: () => showTab('config/offline') };
    reportProblem({ id: RESTORE_MARK, text: texts.interrupted, action, onClose: unmarkRestore });
  };
  if (readText(RESTORE_MARK) !== null) void withRestoreLock(report);
  return () => useProblems.getState().putAway(RESTORE_MARK);
}
