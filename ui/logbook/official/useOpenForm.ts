import { create } from 'zustand';
import type { OfficialLogEntry } from './officialLog';
import { useOfficialLog } from './useOfficialLog';

export type OpenForm =
  | { kind: 'vessel' | 'davivu' }
  | { kind: 'entry' | 'closing' | 'correction'; sessionId: string }
  | { kind: 'entryCorrection'; sessionId: string; entryId: string }
  | null;

/** An entry as far as it has been written, with its position as typed. */
export interface EntryDraft {
  entry: OfficialLogEntry;
  place: { lat: string; lng: string };
}

interface OpenForms {
  form: OpenForm;
  /** Null until something is written. */
  draft: EntryDraft | null;
  open(form: OpenForm): void;
}

/** The form in the panel. It stays as it is while the sailor looks something up in another tab. */
export const useOpenForm = create<OpenForms>()((set) => ({
  form: null,
  draft: null,
  open: (form) => set({ form, draft: null }),
}));

export const keepDraft = (draft: EntryDraft) => useOpenForm.setState({ draft });
/** The form begins anew when its davivu is unfolded again. */
export const dropDraft = () => useOpenForm.setState({ draft: null });

let isWriting = false;

/** Closes the form once it is written. A refused write leaves it open with what was typed; a double click writes once. */
export async function finishForm(write: () => Promise<unknown>): Promise<void> {
  if (isWriting) return;
  isWriting = true;
  try {
    const isWritten = await write();
    await useOfficialLog.getState().load();
    if (isWritten) useOpenForm.getState().open(null);
  } finally {
    isWriting = false;
  }
}
