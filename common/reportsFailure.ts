/**
 * Whether a response with status 200 reports a failure, so that it isn't cached for days. Open-Meteo sends `error: true`, NOAA
 * an `error` record, GeoNames a `status` record, and Overpass a `remark` beside an incomplete result. An `error` that is a text
 * can be a valid result, such as that there is nothing at that place.
 */
export function reportsFailure(data: string): boolean {
  if (data.trim() === '') return true;
  if (!/"(status|error|remark)"/.test(data)) return false;
  try {
    const { status, error, remark } = JSON.parse(data);
    const isRecord = (value: unknown) => typeof value === 'object' && value !== null;
    return isRecord(status) || isRecord(error) || error === true || typeof remark === 'string';
  } catch {
    return false;
  }
}

/**
 * Whether a data request was answered with a web page: a captive portal sends its login page with status 200. It counts as
 * no network.
 */
export function isPageForData(response: Pick<Response, 'ok' | 'headers'>): boolean {
  return response.ok && !!response.headers.get('content-type')?.includes('text/html');
}
