/*
 * Checks how findLenses logs in to a camera and picks its streams, against a camera simulated on a
 * loopback server. Each request's body goes to answerOf, which tells its time without a login,
 * checks the digest of everything else, and then chooses the answer by the operation named in the
 * body. The server is started anew before each test and closed after it.
 */
import { createHash } from 'node:crypto';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { type LoopbackServer, startLoopbackServer } from '../../loopbackServer';
import { findLenses, LoginRefused } from './onvif';

/**
 * Has characters that are special in XML: the digest must be made from the raw password, not an
 * escaped one.
 */
const PASSWORD = 'salt & <pepper>';
const YEAR_MS = 365 * 86_400_000;

/** What a camera offers by ONVIF, the protocol of network cameras: three image sizes of a movable lens, one of a fixed lens. */
const PROFILES = [
  {
    token: 'dome-large',
    source: 'dome',
    width: 3840,
    more: '<tt:PTZConfiguration token="p"></tt:PTZConfiguration>',
  },
  { token: 'dome-small', source: 'dome', width: 640, more: '' },
  { token: 'dome-fit', source: 'dome', width: 1920, more: '' },
  { token: 'wide', source: 'wide', width: 704, more: '' },
].map(
  ({ token, source, width, more }) => `<trt:Profiles fixed="true" token="${token}">
<tt:VideoSourceConfiguration><tt:SourceToken>${source}</tt:SourceToken></tt:VideoSourceConfiguration>
<tt:VideoEncoderConfiguration><tt:Resolution><tt:Width>${width}</tt:Width></tt:Resolution></tt:VideoEncoderConfiguration>
${more}</trt:Profiles>`,
);

/** The response of a simulated camera whose clock is a year slow. Null for a login with a wrong password or time. */
function answerOf(request: string): string | null {
  const now = new Date(Date.now() - YEAR_MS);
  if (request.includes('GetSystemDateAndTime')) {
    return `<tt:UTCDateTime><tt:Time><tt:Hour>${now.getUTCHours()}</tt:Hour><tt:Minute>${now.getUTCMinutes()}</tt:Minute>
<tt:Second>${now.getUTCSeconds()}</tt:Second></tt:Time><tt:Date><tt:Year>${now.getUTCFullYear()}</tt:Year>
<tt:Month>${now.getUTCMonth() + 1}</tt:Month><tt:Day>${now.getUTCDate()}</tt:Day></tt:Date></tt:UTCDateTime>`;
  }
  // Without a login nothing matches, so the digest stays undefined and the request is refused
  // below.
  const [, digest, nonce = '', created = ''] =
    /Digest">(.*?)<[\s\S]*Binary">(.*?)<[\s\S]*xsd">(.*?)</.exec(request) ?? [];
  const expected = createHash('sha1')
    .update(Buffer.from(nonce, 'base64'))
    .update(created + PASSWORD);
  // Five minutes of tolerance by the camera's slow clock: a login stamped with the real time is a
  // year off and fails.
  const isTimely = Math.abs(Date.parse(created) - now.getTime()) < 300_000;
  if (digest !== expected.digest('base64') || !isTimely) return null;
  if (request.includes('GetCapabilities')) {
    return `<tt:Media><tt:XAddr>http://192.168.1.64/onvif/Media</tt:XAddr></tt:Media>
<tt:PTZ><tt:XAddr>http://192.168.1.64/onvif/PTZ</tt:XAddr></tt:PTZ>`;
  }
  if (request.includes('GetProfiles')) return PROFILES.join('');
  // The stream's address repeats the requested token, so the result shows which profile was
  // chosen.
  const token = /<ProfileToken>(.*?)</.exec(request)?.[1];
  return `<tt:Uri>rtsp://192.168.1.64:554/${token}?a=1&amp;b=2</tt:Uri>`;
}

let camera: LoopbackServer;
beforeEach(async () => {
  const route = async ({ body }: { body(): Promise<Buffer> }) => {
    const response = answerOf(String(await body()));
    return response ? { status: 200, body: response } : { status: 400, body: 'ter:NotAuthorized' };
  };
  camera = await startLoopbackServer(0, { '/onvif/device_service': route, '/onvif/Media': route });
});
afterEach(() => camera.close());

test('each lens’s stream with the smallest sufficient image is found, the fixed lens first', async () => {
  const login = { host: '127.0.0.1', port: camera.port, username: 'skipper', password: PASSWORD };
  // Of the dome's widths 3840, 640 and 1920, the middle one is expected. It counts as movable
  // although only dome-large has a PTZConfiguration, because both share a source. The host becomes
  // the one from the login, and &amp; is decoded.
  expect(await findLenses(login)).toEqual([
    { address: 'rtsp://127.0.0.1:554/wide?a=1&b=2', movable: null },
    {
      address: 'rtsp://127.0.0.1:554/dome-fit?a=1&b=2',
      movable: { service: `http://127.0.0.1:${camera.port}/onvif/PTZ`, profile: 'dome-fit' },
    },
  ]);
  await expect(findLenses({ ...login, password: 'wrong' })).rejects.toThrow(LoginRefused);
});
