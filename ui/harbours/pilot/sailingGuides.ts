import { haversineNm } from '../../../common/sphere';

/** A stretch of coast. Each harbour or anchorage of the built-in list is assigned to the stretch whose centre is nearest. */
export interface GuideArea {
  slug: string;
  name: string;
  /** Approximate centre. */
  lat: number;
  lng: number;
  zone: GuideZoneId;
}

export interface GuideZone {
  label: string;
  labelFr: string;
  color: string;
}

/** The seas that the coasts belong to. The sidebar's list of harbours can be filtered by them. */
export const GUIDE_ZONES = {
  mediterranean: { label: 'Mediterranean', labelFr: 'Méditerranée', color: '#3b82f6' },
  'atlantic-ne': { label: 'NE Atlantic', labelFr: 'Atlantique NE', color: '#06b6d4' },
  'atlantic-nw': { label: 'NW Atlantic', labelFr: 'Atlantique NW', color: '#0ea5e9' },
  'atlantic-s': { label: 'S Atlantic', labelFr: 'Atlantique Sud', color: '#14b8a6' },
  caribbean: { label: 'Caribbean', labelFr: 'Caraïbes', color: '#f59e0b' },
  pacific: { label: 'Pacific', labelFr: 'Pacifique', color: '#8b5cf6' },
  indian: { label: 'Indian Ocean', labelFr: 'Océan Indien', color: '#ec4899' },
  asia: { label: 'Asia', labelFr: 'Asie', color: '#f97316' },
  'northern-europe': { label: 'Northern Europe', labelFr: 'Europe du Nord', color: '#64748b' },
} as const satisfies Readonly<Record<string, GuideZone>>;
export type GuideZoneId = keyof typeof GUIDE_ZONES;

type Row = [slug: string, name: string, lat: number, lng: number];

/** The centres were placed by hand. */
const GUIDES: Readonly<Partial<Record<GuideZoneId, readonly Row[]>>> = {
  mediterranean: [
    ['adriatic-west', 'Adriatic West', 43.3, 14.0],
    ['aegean-sea-greece', 'Aegean Sea (Greece)', 38.6, 25.3],
    ['algerie-algeria', 'Algérie - Algeria', 36.7, 3.5],
    ['argolic-gulf', 'Argolic Gulf', 37.4, 22.9],
    ['black-sea-mer-noire', 'Black Sea - Mer Noire', 43.3, 34.0],
    ['corse', 'Corse', 42.15, 9.1],
    ['costa-meridionale-sicilia', 'Costa Meridionale (Sicilia)', 37.1, 13.7],
    ['cyclades', 'Cyclades', 37.0, 25.2],
    ['dalmacija-dalmatie', 'Dalmacija - Dalmatie', 43.4, 16.3],
    ['dodecanese-islands-greece', 'Dodecanese Islands (Greece)', 36.6, 27.3],
    ['dubrovacko-neretvanska-zupanija', 'Dubrovačko-neretvanska županija', 42.8, 17.6],
    ['east-sardegna', 'East Sardegna', 40.1, 9.7],
    ['ege-denizi-w-turkey', 'Ege Denizi (W Turkey)', 38.3, 26.7],
    ['epirus-greece', 'Epirus (Greece)', 39.2, 20.6],
    ['espagne-est-east-spain', 'Espagne Est - East Spain', 39.2, 0.1],
    ['fethiye-antalya', 'Fethiye - Antalya', 36.4, 29.9],
    ['golfe-saronique-golf-salamine-greece', 'Golfe Saronique (Greece)', 37.8, 23.5],
    ['golfe-de-petalion-greece', 'Golfe de Petalion (Greece)', 37.95, 24.2],
    ['golfe-du-lion-lion-gulf', 'Golfe du Lion - Lion Gulf', 43.1, 3.8],
    ['golfes-de-patras-et-de-corinthe-grece', 'Golfes de Patras et de Corinthe (Grèce)', 38.25, 22.2],
    ['ionian-sea', 'Ionian Sea', 38.6, 20.6],
    ['ionian-coast-turkey', 'Ionian coast (Turkey)', 37.6, 27.2],
    ['islas-baleares-balearic-islands', 'Islas Baleares - Balearic Islands', 39.5, 2.7],
    ['istrie-istra', 'Istrie - Istra', 45.1, 13.7],
    ['khalkidhiki-greece', 'Khalkidhiki (Greece)', 40.2, 23.6],
    ['kriti-crete-greece', 'Kriti - Crete (Greece)', 35.3, 24.9],
    ['kvarner', 'Kvarner', 44.9, 14.5],
    ['ligure-ligurian-sea', 'Ligure - Ligurian Sea', 44.1, 8.9],
    ['lycian-coasts-likya-kiyilari', 'Lycian coasts - Likya kıyıları', 36.6, 28.9],
    ['malta', 'Malta', 35.95, 14.4],
    ['marmara-denezi-nw-turkey', 'Marmara Denizi (NW Turkey)', 40.7, 28.2],
    ['mer-thyrrhenienne-thyrrhenia', 'Mer Tyrrhénienne - Tyrrhenian Sea', 41.0, 13.0],
    ['montenegro', 'Montenegro', 42.3, 18.8],
    ['ne-sardegna', 'NE Sardegna', 41.1, 9.5],
    ['nw-sardegna', 'NW Sardegna', 40.8, 8.3],
    ['nord-grece', 'Nord Grèce', 40.8, 25.0],
    ['s-sardegna', 'S Sardegna', 39.1, 9.1],
    ['sardaigne-sardegna', 'Sardaigne - Sardegna', 40.1, 9.1],
    ['sibensko-kninska-zupanija-sibenik-knin', 'Šibensko-kninska županija', 43.7, 15.8],
    ['sicilia', 'Sicilia', 37.8, 14.6],
    ['south-ionian-sea-greece', 'South Ionian Sea (Greece)', 37.2, 21.5],
    ['splitsko-dalmatinska-zupanija', 'Splitsko-dalmatinska županija', 43.3, 16.6],
    ['sporades-islands', 'Sporades Islands', 39.2, 23.8],
    ['srednji-kanal', 'Srednji Kanal', 44.0, 15.3],
    ['tunisie-tunisia', 'Tunisie - Tunisia', 35.9, 10.8],
    ['veneto', 'Veneto', 45.4, 12.5],
    ['w-sardegna', 'W Sardegna', 39.8, 8.4],
    ['zadarska-zupanija-zadar-county', 'Zadarska županija - Zadar County', 44.2, 15.0],
    ['cote-azur', 'cote azur', 43.3, 6.7],
  ],
  'atlantic-ne': [
    ['azores', 'Azores', 38.5, -28.0],
    ['cabo-verde-cap-vert', 'Cabo Verde - Cap Vert', 16.0, -24.0],
    ['cadix-cadiz', 'Cadix - Cádiz', 36.6, -6.4],
    ['canarias', 'Canarias', 28.3, -15.7],
    ['cantabrico', 'Cantábrico', 43.5, -4.5],
    ['golfe-de-gascogne', 'Golfe de Gascogne', 46.3, -1.9],
    ['gulf-of-guinea', 'Gulf of Guinea', 4.0, 4.0],
    ['iceland', 'Iceland', 64.9, -18.8],
    ['iroise', 'Iroise', 48.2, -4.7],
    ['la-galicia', 'La Galicia', 42.8, -8.9],
    ['madeira', 'Madeira', 32.8, -16.8],
    ['morocco-atlantic-coast', 'Morocco Atlantic coast', 32.3, -9.0],
    ['portugal', 'Portugal', 39.2, -9.2],
    ['west-africa', 'West Africa', 13.5, -16.8],
  ],
  'atlantic-nw': [
    ['canada-east', 'Canada East', 46.5, -62.0],
    ['great-lakes-les-grands-lacs', 'Great Lakes - Les Grands Lacs', 44.5, -83.5],
    ['gulf-of-mexico', 'Gulf of Mexico', 25.5, -90.0],
    ['us-east-coast', 'US East coast', 36.5, -75.8],
  ],
  'atlantic-s': [
    ['brazil-south', 'Brazil South', -28.0, -48.5],
    ['se-brazil', 'SE Brazil', -23.2, -43.8],
  ],
  caribbean: [
    ['antilles-west-indies', 'Antilles - West Indies', 15.0, -61.3],
    ['guadeloupe', 'Guadeloupe', 16.2, -61.6],
  ],
  pacific: [
    ['archipel-de-la-societe', 'Archipel de la Société', -17.1, -150.8],
    ['california', 'California', 34.5, -120.3],
    ['chile', 'Chile', -42.0, -73.8],
    ['hawaii', 'Hawaii', 20.8, -157.0],
    ['iles-marquises', 'Îles Marquises', -9.3, -139.8],
    ['iles-tuamotu', 'Îles Tuamotu', -16.5, -144.5],
    ['les-iles-gambier', 'Les Îles Gambier', -23.1, -134.95],
    ['new-zealand', 'New Zealand', -38.5, 175.5],
    ['philippines', 'Philippines', 12.0, 122.5],
    ['polynesie-francaise', 'Polynésie française', -17.7, -149.4],
    ['sea-of-japan', 'Sea of Japan', 38.5, 135.0],
    ['tasmania-sea', 'Tasmania Sea', -38.0, 150.5],
  ],
  indian: [
    ['andaman-sea', 'Andaman Sea', 9.5, 97.0],
    ['arabian-sea', 'Arabian Sea', 15.0, 66.0],
    ['bay-of-bengal', 'Bay of Bengal', 15.0, 87.0],
    ['ile-maurice-mauritius', 'Île Maurice - Mauritius', -20.25, 57.55],
    ['madagascar', 'Madagascar', -18.8, 47.0],
    ['maldives', 'Maldives', 3.7, 73.2],
    ['persian-arabian-gulf', 'Persian-Arabian Gulf', 26.7, 51.7],
    ['strait-of-malacca-east', 'Strait of Malacca (East)', 3.5, 100.6],
    ['sumatra-indonesia', 'Sumatra (Indonesia)', -0.6, 101.0],
    ['west-australia', 'West Australia', -26.5, 113.8],
    ['ile-de-la-reunion', 'ile de la Reunion', -21.1, 55.5],
  ],
  'northern-europe': [
    ['baltic-sea', 'Baltic Sea', 57.8, 19.5],
    ['irish-sea', 'Irish Sea', 53.6, -5.2],
    ['kattegat', 'Kattegat', 56.7, 11.4],
    ['malin', 'Malin', 55.8, -7.2],
    ['manche-english-channel', 'Manche - English Channel', 50.0, -2.0],
    ['nederland-holland', 'Nederland - Holland', 52.5, 4.8],
    ['north-sea', 'North Sea', 56.0, 3.0],
    ['shannon', 'Shannon', 52.6, -9.6],
  ],
};

const byName = (a: GuideArea, b: GuideArea) => (a.name < b.name ? -1 : 1);

/** All coasts, sorted by name. */
export const GUIDE_AREAS: readonly GuideArea[] = Object.entries(GUIDES)
  .flatMap(([zone, rows]) =>
    rows.map(([slug, name, lat, lng]) => ({ slug, name, lat, lng, zone: zone as GuideZoneId })),
  )
  .sort(byName);

/** Returns the area whose centre is nearest. */
export function nearestGuideRegion(lat: number, lng: number): GuideArea {
  const milesTo = (area: GuideArea) => haversineNm(lat, lng, area.lat, area.lng);
  return GUIDE_AREAS.reduce((nearest, area) => (milesTo(area) < milesTo(nearest) ? area : nearest));
}
