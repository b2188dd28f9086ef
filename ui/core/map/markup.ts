const ENTITIES: Record<string, string> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  "'": '&#39;',
};

/** Escapes a text for Leaflet's popups, tooltips and icons, which are HTML. */
export function escapeHtml(text: string): string {
  return text.replace(/[&<>"']/g, (sign) => ENTITIES[sign] ?? sign);
}

/** The URL of a link from open data, which often lacks "https://". Null unless it is a web page. */
export function webAddress(text: string): string | null {
  // In "sea.example:8080" the colon precedes a port, not the rest of an address with a protocol.
  const address = /^[a-z][\w+.-]*:(?!\d)/i.test(text.trim()) ? text.trim() : `https://${text.trim()}`;
  if (!URL.canParse(address)) return null;
  const { protocol, hostname, href } = new URL(address);
  return /^https?:$/.test(protocol) && hostname.includes('.') ? href : null;
}

/** SVG path of an anchor, 20 by 20. The character "⚓" is missing in the fonts of many computers. */
export const ANCHOR_PATH =
  'M10 6.5A2 2 0 1 0 10 2.5 2 2 0 1 0 10 6.5V17.5M6.5 9.5H13.5M3 12A7 5.5 0 0 0 17 12';
