import type { Text } from '../core/i18n/texts';
import { checklist, documentNotes, documents } from './countryTexts';
import { type CountryGuide, DESTINATIONS } from './destinations';

/** A paper that officers ask for on arrival. One that isn't `required` is asked for in some places only. */
export interface ClearanceDocument {
  id: string;
  name: Text;
  required: boolean;
  notes?: Text;
}

export interface ClearanceCountry extends CountryGuide {
  documents: readonly ClearanceDocument[];
}

/** Papers listed for every country. */
const STANDARD_DOCUMENTS: readonly ClearanceDocument[] = [
  { id: 'registration', name: documents.registration, required: true },
  { id: 'liability', name: documents.liability, required: true },
  { id: 'passports', name: documents.passports, required: true },
  { id: 'crewList', name: documents.crewList, required: true, notes: documentNotes.crewList },
  { id: 'lastClearance', name: documents.lastClearance, required: true, notes: documentNotes.lastClearance },
  { id: 'radio', name: documents.radio, required: false },
  { id: 'competence', name: documents.competence, required: true, notes: documentNotes.competence },
  { id: 'health', name: documents.health, required: false },
];

const VAT: ClearanceDocument = { id: 'vat', name: documents.vat, required: false, notes: documentNotes.vat };

/** The country guides, each with the papers that its officers ask for. */
export const CLEARANCE_COUNTRIES: readonly ClearanceCountry[] = DESTINATIONS.map((country) => ({
  ...country,
  documents: country.isEu ? [...STANDARD_DOCUMENTS, VAT] : STANDARD_DOCUMENTS,
}));

export type ClearanceCategory = 'documents' | 'procedures' | 'customs' | 'immigration';

export interface ClearanceChecklistItem {
  /** Stored ticks refer to it, so it must not change. */
  id: string;
  label: Text;
  notes?: Text;
  category: ClearanceCategory;
}

const item = (id: string, label: Text, category: ClearanceCategory): ClearanceChecklistItem => ({
  id,
  label,
  category,
});

/** Returns what to do before and on arrival in a country. */
export function buildClearanceChecklist(country: ClearanceCountry): ClearanceChecklistItem[] {
  return [
    ...country.documents
      .filter(({ required }) => required)
      .map(({ id, name, notes }) => ({ ...item(`doc-${id}`, name, 'documents'), notes })),
    item('proc-q-flag', checklist.qFlag, 'procedures'),
    item('proc-vhf', checklist.vhf, 'procedures'),
    item('proc-stay-aboard', checklist.stayAboard, 'procedures'),
    item('cust-declaration', checklist.customsDeclaration, 'customs'),
    item('cust-stores', checklist.storesList, 'customs'),
    ...(country.needsPermit ? [item('cust-permit', checklist.cruisingPermit, 'customs')] : []),
    item('imm-passports', checklist.passportsStamped, 'immigration'),
    item('imm-crew-list', checklist.crewListSubmitted, 'immigration'),
  ];
}
