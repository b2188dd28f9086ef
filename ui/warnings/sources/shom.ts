import { SaxesParser } from 'saxes';
import type { LatLng } from '../../../common/sphere';
import { type NavWarning, navWarning } from '../inForce/navWarning';

const NAVAREA_HEADER_PATTERN = /NAVAREA\s+(\w+)\s+(\d+)\/(\d{4})/;

/** The bulletin of all warnings in force in NAVAREA II, each below its own head line. */
export function parseShomNavareaText(bulletin: string): NavWarning[] {
  return bulletin.split(/\r?\n(?=NAVAREA\s)/).flatMap((piece) => {
    const block = piece.trim();
    const [, navArea = '', number = '', year = ''] = NAVAREA_HEADER_PATTERN.exec(block) ?? [];
    if (!year) return [];
    const messageNumber = `${number}/${year}`;
    const title = block.split('\n')[0]?.trim() ?? '';
    const key = `${navArea}-${number}-${year}`;
    const told = { source: 'shom-text', key, title, description: block } as const;
    return navWarning({ ...told, dateIssued: year, navArea, messageNumber });
  });
}

interface Element {
  name: string;
  /** All text in it. */
  text: string;
  /** Those that it stands in. */
  within: readonly Element[];
}

/** Every element by its local name, in the order of the document. */
function elementsOf(xml: string): Element[] {
  const elements: Element[] = [];
  const open: Element[] = [];
  const parser = new SaxesParser({ xmlns: false });
  const write = (text: string) => {
    for (const element of open) element.text += text;
  };
  parser.on('opentag', ({ name }) => {
    const element = { name: name.replace(/^.*:/, ''), text: '', within: [...open] };
    elements.push(element);
    open.push(element);
  });
  parser.on('text', write);
  parser.on('cdata', write);
  parser.on('closetag', () => void open.pop());
  parser.write(xml).close();
  return elements;
}

const FEATURES = ['member', 'featureMember'];
const POSITIONS = ['pos', 'posList', 'Point', 'position'];

/** One of the French coastal lists. Throws when it is no XML. */
export function parseShomSecomXml(xml: string, dataset: string): NavWarning[] {
  const elements = elementsOf(xml);
  const features = elements.filter(({ name }) => FEATURES.includes(name));
  return features.map((feature) => {
    const parts = elements.filter(({ within }) => within.includes(feature));
    const first = (...names: string[]) => parts.find(({ name }) => names.includes(name))?.text.trim();
    const all = feature.text.replace(/[^\S\n]+/g, ' ').trim();
    const corners = parseGmlPosList(first('posList') ?? '');
    const place = parseGmlPosList(first(...POSITIONS) ?? '')[0];
    const dateExpires = first('cancelDate', 'dateEnd', 'expiryDate');
    return navWarning({
      source: 'shom-secom',
      key: `${dataset}-${first('featureObjectIdentifier', 'id') ?? all.slice(0, 60)}`,
      title: (first('title', 'warningInformation', 'information') ?? 'AVURNAV').slice(0, 200),
      description: first('warningInformation', 'information', 'textContent') ?? all,
      dateIssued: first('issueDate', 'issueDateRange', 'dateStart') ?? '',
      ...(dateExpires && { dateExpires }),
      areas: corners.length >= 3 ? [corners] : [],
      places: place && corners.length < 3 ? [place] : [],
    });
  });
}

/** Latitudes and longitudes in turn; nothing when one is no number. */
function parseGmlPosList(text: string): LatLng[] {
  const numbers = text.split(/\s+/).filter(Boolean).map(Number);
  if (!numbers.every(Number.isFinite)) return [];
  const isPair = (_: number, i: number) => i % 2 === 0 && i + 1 < numbers.length;
  return numbers.flatMap((lat, i) => (isPair(lat, i) ? [{ lat, lng: numbers[i + 1] as number }] : []));
}
