import type { TextLookup } from '../../core/i18n/texts';
import { webAddress } from '../../core/map/markup';
import { harbourFacts as texts } from '../harbourTexts';
import type { FactRow } from './FactRows';

interface Contact {
  vhf?: string | null;
  phone?: string | null;
  website?: string | null;
}

/** Open data parts the values of one tag by semicolons. */
export const listed = (values: string) => values.split(/\s*;\s*/).join(', ');

/** Open data puts several numbers into one text: "+33 2 98 27 95 99; +33 2 98 00 00 00". */
function Phones({ phone }: { phone: string }) {
  const numbers = phone.split(/[;,]|\s(?=\+)/).map((number) => number.trim());
  return [...new Set(numbers)].filter(Boolean).map((number) => (
    <div key={number}>
      <a href={`tel:${number.replace(/\(0\)|[^+\d]/g, '')}`}>{number}</a>
    </div>
  ));
}

/** "VHF 9;16" are the channels 9 and 16. */
const channels = (vhf: string) =>
  listed(vhf.replace(/\b(vhf|ch|channels?|canal|canaux|kanal)\b[.:]?\s*/gi, ''));

/** Of several addresses in one text, the first. */
const firstAddress = (website: string) => website.split(/[;,\s]+(?=https?:|www\.)/i)[0] ?? '';

/** How a harbour is called. */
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
