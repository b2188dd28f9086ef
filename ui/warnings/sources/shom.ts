import { SaxesParser } from 'saxes';
import type { LatLng } from '../../../common/sphere';
import { type NavWarning, navWarning } from '../inForce/navWarning';

const NAVAREA_HEADER_PATTERN = /NAVAREA\s+(\w+)\s+(\d+)\/(\d{4})/;

/** Reads the French bulletin of all warnings in force in NAVAREA II, in which each begins with its own header line. */
export function parseShomNavareaText(bulletin: string): NavWarning[] {
  return bulletin.split(/\r?\n(?=NAVAREA\s)/).flatMap((piece) => {
    const block = piece.trim();
    const [, navArea = '', number = '', year = ''] = NAVAREA_HEADER_PATTERN.exec(block) ?? [];
    if (!year) return [];
    const messageNumber = `${number}/${year}`;
    const title = block.split('\n')[0]?.trim() ?? '';
    const key = `${navArea}-${number}-${year}`;
    const fields = { source: 'shom-text', key, title, description: block } as const;
    return navWarning({ ...fields, dateIssued: year, navArea, messageNumber });
  });
}

interface Element {
  /** Without the namespace. */
  name: string;
  /** All text in it, also that of the elements within. */
  text: string;
  /** The elements within, in the document's order. */
  parts: Element[];
}

/** More than any real document has. Each text is added to all elements around it, so their number must be limited. */
const MAX_DEPTH = 100;

/** All elements of an XML document, in its order. Throws if it is malformed, or nested too deeply. */
function elementsOf(xml: string): Element[] {
  const root: Element = { name: '', text: '', parts: [] };
  const open = [root];
  const parser = new SaxesParser({ xmlns: false });
  const write = (text: string) => {
    for (const element of open) element.text += text;
  };
  parser.on('opentag', ({ name }) => {
    if (open.length > MAX_DEPTH) throw new Error('XML is nested too deeply');
    const element = { name: name.replace(/^.*:/, ''), text: '', parts: [] };
    for (const { parts } of open) parts.push(element);
    open.push(element);
  });
  parser.on('text', write);
  parser.on('cdata', write);
  parser.on('closetag', () => void open.pop());
  parser.write(xml).close();
  return root.parts;
}

const FEATURES = ['member', 'featureMember'];
const POSITIONS = ['pos', 'posList', 'Point', 'position'];

/** Reads a part of "secom", SHOM's list of the French coastal warnings (AVURNAV), in GML. Throws if it isn't XML. */
export function parseShomSecomXml(xml: string, dataset: string): NavWarning[] {
  const features = elementsOf(xml).filter(({ name, text }) => FEATURES.includes(name) && text.trim());
  return features.map(({ text, parts }) => {
    const firstText = (...names: string[]) => parts.find(({ name }) => names.includes(name))?.text.trim();
    const allText = text.replace(/[^\S\n]+/g, ' ').trim();
    const corners = parseGmlPosList(firstText('posList') ?? '');
    const place = parseGmlPosList(firstText(...POSITIONS) ?? '')[0];
    const dateExpires = firstText('cancelDate', 'dateEnd', 'expiryDate');
    return navWarning({
      source: 'shom-secom',
      key: `${dataset}-${firstText('featureObjectIdentifier', 'id') ?? allText.slice(0, 60)}`,
      title: (firstText('title', 'warningInformation', 'information') ?? 'AVURNAV').slice(0, 200),
      description: firstText('warningInformation', 'information', 'textContent') ?? allText,
      dateIssued: firstText('issueDate', 'issueDateRange', 'dateStart') ?? '',
      ...(dateExpires && { dateExpires }),
      areas: corners.length >= 3 ? [corners] : [],
      places: place && corners.length < 3 ? [place] : [],
    });
  });
}

/** Parses a list of alternating latitudes and longitudes. Returns an empty list if one of them isn't a number. */
function parseGmlPosList(text: string): LatLng[] {
  const numbers = text.split(/\s+/).filter(Boolean).map(Number);
  if (!numbers.every(Number.isFinite)) return [];
  const isPair = (_: number, i: number) => i % 2 === 0 && i + 1 < numbers.length;
  return numbers.flatMap((lat, i) => (isPair(lat, i) ? [{ lat, lng: numbers[i + 1] as number }] : []));
}
