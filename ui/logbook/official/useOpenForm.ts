import { create } from 'zustand';
import { useOfficialLog } from './useOfficialLog';

export type OpenForm =
  | { kind: 'vessel' | 'davivu' }
  | { kind: 'entry' | 'closing' | 'correction'; sessionId: string }
  | { kind: 'entryCorrection'; sessionId: string; entryId: string }
  | null;

interface OpenForms {
  form: OpenForm;
  open(form: OpenForm): void;
}

/** What stands in the open form, by the name of the part. */
export const drafts = new Map<string, unknown>();

/** The form in the panel. It stays as it is while the sailor looks something up in another tab. */
export const useOpenForm = create<OpenForms>()((set) => ({
  form: null,
  open(form) {
    drafts.clear();
    set({ form });
  },
}));

let isSaving = false;

/** Closes the form once it is written. A refused write leaves it open with what was typed; a double click writes once. */
export async function submitForm(write: () => Promise<unknown>): Promise<void> {
  if (isSaving) return;
  isSaving = true;
  try {
    const isWritten = await write();
    await useOfficialLog.getState().load();
    if (isWritten) useOpenForm.getState().open(null);
  } finally {
    isSaving = false;
  }
}
