import { dateTimeIn } from '../dateTimeIn';
import { type NavWarning, navWarning } from '../inForce/navWarning';
import { cellsOf } from './cells';

/** "NAVAREA I 230/26", "WZ 1024/26" */
const REFERENCE = /\b(?:[A-Z]+ ){0,2}(?:[IVX\d]+ )?\d{1,4}\/(?:\d{4}|\d\d)\b/i;
/** Maximum length of a table cell with a warning's reference or date. */
const MAX_HEADER_LENGTH = 100;

/** A warning as it is listed on a web page. */
interface Entry {
  reference: string;
  date: string;
  text: string;
}

/** Reads the British web page: each warning is a table row with reference and date, and its text in the next row. */
export function parseAdmiraltyHtml(page: string): NavWarning[] {
  const entries: Entry[] = [];
  const addEntry = (reference: string) => entries.push({ reference, date: '', text: '' });
  for (const { tag, text } of cellsOf(page)) {
    if (/\bwarning-description\b/.test(tag)) {
      if (!entries.length || entries.at(-1)?.text) addEntry('');
      (entries.at(-1) as Entry).text = text;
    } else if (text.length < MAX_HEADER_LENGTH) {
      const reference = REFERENCE.exec(text)?.[0];
      if (reference) addEntry(reference);
      const entry = entries.at(-1);
      if (entry && !entry.text && dateTimeIn(text) !== null)
        entry.date = text.replace(reference ?? '', '').trim();
    }
  }
  return entries.filter(({ date, text }) => date || text).map((entry) => warningOf('admiralty', 'I', entry));
}

/** Reads the Norwegian web page: each value is in the table cell after its name. */
export function parseKystverketHtml(page: string): NavWarning[] {
  const entries: Entry[] = [];
  const cells = cellsOf(page);
  for (const [i, { text: name }] of cells.entries()) {
    const value = cells[i + 1]?.text ?? '';
    if (/^number\s*:$/i.test(name)) entries.push({ reference: value, date: '', text: '' });
    const entry = entries.at(-1);
    if (entry && /^date\s*:$/i.test(name)) entry.date = value;
    if (entry && /^warning\s*:$/i.test(name)) entry.text = value;
  }
  return entries.filter(({ text }) => text).map((entry) => warningOf('kystverket', 'XIX', entry));
}

function warningOf(source: 'admiralty' | 'kystverket', navArea: string, { reference, date, text }: Entry) {
  const title = reference || REFERENCE.exec(text)?.[0] || `NAVAREA ${navArea}`;
  const messageNumber = reference || undefined;
  return navWarning({
    source,
    key: reference,
    title,
    description: text,
    dateIssued: date,
    navArea,
    messageNumber,
  });
}
