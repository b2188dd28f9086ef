import type { TextLookup } from '../../core/i18n/texts';
import { webAddress } from '../../core/map/markup';
import { harbourFacts as texts } from '../harbourTexts';
import type { FactRow } from './FactRows';

interface Contact {
  vhf?: string | null;
  phone?: string | null;
  website?: string | null;
}

/** OpenStreetMap separates several values of one tag with semicolons: "a;b" becomes "a, b". */
export const commaSeparated = (values: string) =>
  values
    .split(';')
    .map((value) => value.trim())
    .join(', ');

/** A link for each number. One tag can hold several: "+33 2 98 27 95 99; +33 2 98 00 00 00". */
function Phones({ phone }: { phone: string }) {
  const numbers = phone.split(/[;,]|\s(?=\+)/).map((number) => number.trim());
  return [...new Set(numbers)].filter(Boolean).map((number) => (
    <div key={number}>
      <a href={`tel:${number.replace(/\(0\)|[^+\d]/g, '')}`}>{number}</a>
    </div>
  ));
}

/** The channel numbers without words around them: "VHF 9;16" becomes "9, 16". */
const channels = (vhf: string) =>
  commaSeparated(vhf.replace(/\b(vhf|ch|channels?|canal|canaux|kanal)\b[.:]?\s*/gi, ''));

/** The first of several web addresses in one tag. */
const firstAddress = (website: string) => website.split(/(?<![;,\s])[;,\s]+(?=https?:|www\.)/i)[0] ?? '';

/** The rows for VHF channel, phone and website of a harbour. */
export function contactRows({ vhf, phone, website }: Contact, t: TextLookup): FactRow[] {
  const page = website ? webAddress(firstAddress(website)) : null;
  return [
    [texts.vhf, vhf && t(texts.channel, { vhf: channels(vhf) })],
    [texts.phone, phone && <Phones phone={phone} />],
    [
      texts.web,
      page && (
        <a href={page} target="_blank" rel="noreferrer">
          {new URL(page).host}
        </a>
      ),
    ],
  ];
}
