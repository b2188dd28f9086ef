import { boundedResponse } from '../../common/boundedResponse';
import { isPageForData } from '../../common/reportsFailure';
import type { ServiceId } from '../../common/services';
import { shomTileUrl } from '../../common/shomCharts';
import { ownKeyIn, TILE_RELAY_PATH } from '../../common/tileRelay';
import type { Host, LocalService } from '../localService';
import { type HttpResponse, plainText } from '../loopbackServer';
import { failureReason, USER_AGENT } from '../outgoing';
import { EMPTY_TILE } from './tiles/emptyTile';

const TIMEOUT_MS = 15_000;

/** Relays map tiles of services without CORS, so that the page can cache them for use without a network. */
export const service = ({ outsideServices }: Host): LocalService => ({
  routes: {
    async [TILE_RELAY_PATH]({ path, query, headers }): Promise<HttpResponse> {
      // Otherwise another page could use up this program's quota at the service.
      if (headers['sec-fetch-site'] !== 'same-origin') return plainText(403, 'For this program only');
      const [id = '', z = '', x = '', y = ''] = path.slice(TILE_RELAY_PATH.length).split('/');
      const { url, tiles, viaHost } = Object.hasOwn(outsideServices, id)
        ? outsideServices[id as ServiceId]
        : {};
      if (!url || !tiles || !viaHost || ![z, x, y].every((number) => /^\d+$/.test(number))) {
        return plainText(404, 'No such tile');
      }
      const isShom = id === 'shomWms'; // charts of the French hydrographic office, which need the sailor's key
      const key = ownKeyIn(query);
      if (isShom && !key) return plainText(404, 'No such tile');
      const address = isShom
        ? shomTileUrl(url, key, Number(z), Number(x), Number(y))
        : url.replace('{z}', z).replace('{x}', x).replace('{y}', y);
      try {
        const response = await fetch(address, {
          headers: { 'User-Agent': USER_AGENT },
          signal: AbortSignal.timeout(TIMEOUT_MS),
        });
        // Most services have no tile where there is nothing to draw.
        if (response.status === 404 && !isShom) return imageResponse('image/png', EMPTY_TILE);
        if (!response.ok || isPageForData(response))
          return plainText(502, `The service answers ${response.status}`);
        const type = response.headers.get('content-type') ?? 'image/png';
        if (!type.startsWith('image/')) return plainText(502, `The service answers with ${type}`);
        return imageResponse(type, Buffer.from(await boundedResponse(response).arrayBuffer()), !isShom);
      } catch (error) {
        return plainText(502, failureReason(error)[0]);
      }
    },
  },
});

/** `mayCache` is false for an address with the sailor's key in it, because the browser's cache would store that too. */
const imageResponse = (type: string, body: Buffer, mayCache = true): HttpResponse => ({
  status: 200,
  headers: { 'Content-Type': type, 'Cache-Control': mayCache ? 'max-age=604800' : 'no-store' },
  body,
});
