import { createHash, randomBytes } from 'node:crypto';
import { boundedResponse } from '../../../common/boundedResponse';

// Finds the streams of a camera, and points its movable lens, by the protocol ONVIF, which cameras of most makers support.

export interface CameraLogin {
  host: string;
  port: number;
  username: string;
  password: string;
}

/** One lens of a camera. ONVIF calls it a video source. */
export interface CameraLens {
  /** The stream's address, without a password. */
  address: string;
  /** The ONVIF service and profile that turn and zoom it; null if it is fixed. */
  movable: { service: string; profile: string } | null;
}

/** The camera refuses the user or password. */
export class LoginRefused extends Error {}

const TIMEOUT_MS = 4000;
const DEVICE = 'http://www.onvif.org/ver10/device/wsdl';
const MEDIA = 'http://www.onvif.org/ver10/media/wsdl';
const PTZ = 'http://www.onvif.org/ver20/ptz/wsdl';
const SCHEMA = 'http://www.onvif.org/ver10/schema';
const SECURITY = 'http://docs.oasis-open.org/wss/2004/01/oasis-200401-wss';
/** Preferred minimum width of a stream. `readCamera` reduces larger images to this width. */
const SUFFICIENT_WIDTH = 1280;

const escapeXml = (text: string) => text.replace(/[&<>"']/g, (sign) => `&#${sign.charCodeAt(0)};`);

const unescapeXml = (text: string) =>
  text
    .replace(/&#(\d+);/g, (_, code) => String.fromCharCode(Number(code)))
    .replace(
      /&(lt|gt|quot|apos);/g,
      (_, name: string) => ({ lt: '<', gt: '>', quot: '"', apos: "'" })[name] ?? '',
    )
    .replaceAll('&amp;', '&');

/** All elements of this name, with any namespace prefix. Each ends at the first closing tag. */
function elements(xml: string, name: string): { attributes: string; content: string }[] {
  const pieces = xml.split(new RegExp(`</(?:[\\w-]+:)?${name}>`)).slice(0, -1);
  return pieces.flatMap((piece) => {
    const opening = new RegExp(`<(?:[\\w-]+:)?${name}(\\s[^<>]*)?>`).exec(piece);
    if (!opening) return [];
    const [tag, attributes = ''] = opening;
    return [{ attributes, content: piece.slice(opening.index + tag.length) }];
  });
}

const textOf = (xml: string, name: string) => unescapeXml(elements(xml, name)[0]?.content.trim() ?? '');

/** The address of a camera's service: the path that the camera gives, on the host by which it was reached. */
const sameHost = ({ host, port }: CameraLogin, address: string) =>
  `http://${host}:${port}${new URL(address || '/onvif/device_service', 'http://camera').pathname}`;

/**
 * The login, with a digest of the password and the time. The time must be that of the camera's clock, which can be years off.
 */
function loginHeader({ username, password }: CameraLogin, clockOffsetMs: number): string {
  if (!username) return '';
  const nonce = randomBytes(16);
  const created = new Date(Date.now() + clockOffsetMs).toISOString();
  const digest = createHash('sha1').update(nonce).update(created).update(password).digest('base64');
  return `<s:Header><Security xmlns="${SECURITY}-wssecurity-secext-1.0.xsd"><UsernameToken>
<Username>${escapeXml(username)}</Username>
<Password Type="${SECURITY}-username-token-profile-1.0#PasswordDigest">${digest}</Password>
<Nonce EncodingType="${SECURITY}-soap-message-security-1.0#Base64Binary">${nonce.toString('base64')}</Nonce>
<Created xmlns="${SECURITY}-wssecurity-utility-1.0.xsd">${created}</Created>
</UsernameToken></Security></s:Header>`;
}

/** Sends a SOAP request. */
async function ask(service: string, body: string, header = ''): Promise<string> {
  const response = await fetch(service, {
    method: 'POST',
    headers: { 'Content-Type': 'application/soap+xml; charset=utf-8' },
    body: `<?xml version="1.0" encoding="utf-8"?>
<s:Envelope xmlns:s="http://www.w3.org/2003/05/soap-envelope">${header}<s:Body>${body}</s:Body></s:Envelope>`,
    signal: AbortSignal.timeout(TIMEOUT_MS),
  });
  const text = await boundedResponse(response).text();
  if (response.status === 401 || /NotAuthorized|FailedAuthentication/i.test(text)) throw new LoginRefused();
  if (!response.ok) throw new Error(`The camera answers with HTTP ${response.status}`);
  return text;
}

/** The camera's time minus the computer's, in milliseconds. 0 if the camera doesn't tell its time. */
async function clockOffset(device: string): Promise<number> {
  const response = await ask(device, `<GetSystemDateAndTime xmlns="${DEVICE}"/>`).catch(() => '');
  const utc = elements(response, 'UTCDateTime')[0]?.content ?? '';
  const [year, month, day, hour, minute, second] = ['Year', 'Month', 'Day', 'Hour', 'Minute', 'Second'].map(
    (name) => Number(textOf(utc, name)),
  ) as [number, number, number, number, number, number];
  return year ? Date.UTC(year, month - 1, day, hour, minute, second) - Date.now() : 0;
}

/** Finds the camera's lenses, the fixed ones first. */
export async function findLenses(login: CameraLogin): Promise<CameraLens[]> {
  const device = sameHost(login, '');
  const clockOffsetMs = await clockOffset(device);
  const askLoggedIn = (service: string, body: string) =>
    ask(service, body, loginHeader(login, clockOffsetMs));
  const capabilities = await askLoggedIn(
    device,
    `<GetCapabilities xmlns="${DEVICE}"><Category>All</Category></GetCapabilities>`,
  );
  const serviceOf = (name: string) => textOf(elements(capabilities, name)[0]?.content ?? '', 'XAddr');
  const media = sameHost(login, serviceOf('Media'));
  const profiles = elements(await askLoggedIn(media, `<GetProfiles xmlns="${MEDIA}"/>`), 'Profiles').map(
    ({ attributes, content }) => ({
      token: /\btoken="([^"]*)"/.exec(attributes)?.[1] ?? '',
      source: textOf(content, 'SourceToken'),
      width: Number(textOf(elements(content, 'VideoEncoderConfiguration')[0]?.content ?? '', 'Width')),
      canMove: elements(content, 'PTZConfiguration').length > 0,
    }),
  );
  const lenses = [...new Set(profiles.map(({ source }) => source))].map((source) => {
    const sizes = profiles.filter((profile) => profile.source === source).sort((a, b) => a.width - b.width);
    const best = sizes.find(({ width }) => width >= SUFFICIENT_WIDTH) ?? sizes.at(-1);
    return { token: best?.token ?? '', canMove: sizes.some(({ canMove }) => canMove) };
  });
  return Promise.all(
    lenses
      .sort((a, b) => Number(a.canMove) - Number(b.canMove))
      .map(async ({ token, canMove }) => {
        const uri = await askLoggedIn(
          media,
          `<GetStreamUri xmlns="${MEDIA}"><StreamSetup><Stream xmlns="${SCHEMA}">RTP-Unicast</Stream>
<Transport xmlns="${SCHEMA}"><Protocol>RTSP</Protocol></Transport></StreamSetup>
<ProfileToken>${token}</ProfileToken></GetStreamUri>`,
        );
        const address = new URL(textOf(uri, 'Uri'));
        address.hostname = login.host;
        const service = serviceOf('PTZ');
        return {
          address: address.href,
          movable: canMove && service ? { service: sameHost(login, service), profile: token } : null,
        };
      }),
  );
}

/** Assumed maximum zoom of the camera, which most movable ones have. ONVIF expects a zoom as a share of the maximum. */
const HIGHEST_ZOOM = 32;

/** Points a movable lens. 0° is ahead. */
export async function turnLens(
  login: CameraLogin,
  { service, profile }: { service: string; profile: string },
  { panDeg, zoom }: { panDeg: number; zoom: number },
): Promise<void> {
  const clockOffsetMs = await clockOffset(sameHost(login, ''));
  await ask(
    service,
    `<AbsoluteMove xmlns="${PTZ}"><ProfileToken>${profile}</ProfileToken><Position>
<PanTilt xmlns="${SCHEMA}" x="${(panDeg / 180).toFixed(4)}" y="0"/><Zoom xmlns="${SCHEMA}" x="${Math.min(1, zoom / HIGHEST_ZOOM).toFixed(3)}"/>
</Position></AbsoluteMove>`,
    loginHeader(login, clockOffsetMs),
  );
}
