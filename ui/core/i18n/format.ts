/** 43.2950°N 5.3700°E */
export function formatLatLng(lat: number, lng: number, decimals: number): string {
  const northing = `${Math.abs(lat).toFixed(decimals)}°${lat >= 0 ? 'N' : 'S'}`;
  return `${northing} ${Math.abs(lng).toFixed(decimals)}°${lng >= 0 ? 'E' : 'W'}`;
}

export const formatLatLng2 = (lat: number, lng: number) => formatLatLng(lat, lng, 2);

/** 45.6 nm, 123 nm */
export function formatLegNm(distanceNm: number): string {
  return `${distanceNm.toFixed(distanceNm >= 100 ? 0 : 1)} nm`;
}

/** "<1 min", "18 min", "1h30m". */
export function formatAge(ms: number): string {
  const minutes = Math.floor(ms / 60_000);
  if (minutes < 1) return '<1 min';
  if (minutes < 60) return `${minutes} min`;
  return `${Math.floor(minutes / 60)}h${minutes % 60 ? `${minutes % 60}m` : ''}`;
}
