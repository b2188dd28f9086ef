import type { TextLookup } from '../../core/i18n/texts';
import { webAddress } from '../../core/map/markup';
import { harbourFacts as texts } from '../texts';
import type { FactRow } from './FactRows';

interface Contact {
  vhf?: string | null;
  phone?: string | null;
  website?: string | null;
}

/** How a harbour is called. */
export function contactRows({ vhf, phone, website }: Contact, t: TextLookup): FactRow[] {
  const page = website ? webAddress(website) : null;
  return [
    [texts.vhf, vhf && t(texts.channel, { vhf })],
    [texts.phone, phone && <a href={`tel:${phone.replace(/[^+\d]/g, '')}`}>{phone}</a>],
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
