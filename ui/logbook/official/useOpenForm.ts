import { create } from 'zustand';
import { useOfficialLog } from './useOfficialLog';

/** A form of the official logbook. "davivu" begins a voyage, "closing" ends it. */
type OpenForm =
  | { kind: 'vessel' | 'davivu' }
  | { kind: 'entry' | 'closing' | 'correction'; sessionId: string }
  | { kind: 'entryCorrection'; sessionId: string; entryId: string };

interface OpenForms {
  form: OpenForm | null;
  isSaving: boolean;
}

/** The form that is open in the official logbook. It stays open while the sailor looks at another tab. */
export const useOpenForm = create<OpenForms>()(() => ({ form: null, isSaving: false }));

/** What is typed into the open form, by the names given to `useDraft`. */
export const drafts = new Map<string, unknown>();

/** Opens a form in place of the current one, whose input is discarded. */
export function openForm(form: OpenForm | null) {
  drafts.clear();
  useOpenForm.setState({ form });
}

export const closeForm = () => openForm(null);

/**
 * Saves the open form and closes it. It stays open if saving fails, and so does another form that was opened meanwhile. A
 * double click saves only once.
 */
export async function submitForm(save: () => Promise<unknown>): Promise<void> {
  const { form, isSaving } = useOpenForm.getState();
  if (isSaving) return;
  useOpenForm.setState({ isSaving: true });
  try {
    const isSaved = await save();
    await useOfficialLog.getState().load();
    if (isSaved && useOpenForm.getState().form === form) closeForm();
  } finally {
    useOpenForm.setState({ isSaving: false });
  }
}
