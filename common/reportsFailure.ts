/**
 * Some services report a failure with the status of a success; kept, it would be the answer for days. Open-Meteo sends
 * an `error` that is true, NOAA an `error` record, GeoNames a `status` record, and Overpass a `remark` beside what it
 * has found until then. An `error` in words can be a true answer: there is nothing at that place.
 */
export function reportsFailure(data: string): boolean {
  if (data.trim() === '') return true;
  if (!/"(status|error|remark)"/.test(data)) return false;
  try {
    const { status, error, remark } = JSON.parse(data);
    return (
      typeof status === 'object' || typeof error === 'object' || error === true || typeof remark === 'string'
    );
  } catch {
    return false;
  }
}

/**
 * A captive portal answers every request with its login page and status 200. For a data request that is as good as no
 * network.
 */
export function isPageForData(answer: Pick<Response, 'ok' | 'headers'>): boolean {
  return answer.ok && !!answer.headers.get('content-type')?.includes('text/html');
}
