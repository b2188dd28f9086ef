import { createHash, randomBytes } from 'node:crypto';
import { boundedAnswer } from '../../../common/boundedAnswer';

/** Asks a camera where its pictures are, in the language that cameras of all makers share. */

export interface CameraLogin {
  host: string;
  port: number;
  username: string;
  password: string;
}

/** One of a camera's eyes. */
export interface CameraEye {
  /** Without a password. */
  address: string;
  /** Turns and zooms on command. */
  movable: { service: string; profile: string } | null;
}

/** The camera knows another user or password. */
export class LoginRefused extends Error {}

const PATIENCE_MS = 4000;
const DEVICE = 'http://www.onvif.org/ver10/device/wsdl';
const MEDIA = 'http://www.onvif.org/ver10/media/wsdl';
const PTZ = 'http://www.onvif.org/ver20/ptz/wsdl';
const SCHEMA = 'http://www.onvif.org/ver10/schema';
const SECURITY = 'http://docs.oasis-open.org/wss/2004/01/oasis-200401-wss';
/** Larger pictures than these are made smaller anyway. */
const WIDTH = 1280;

const escapeXml = (text: string) => text.replace(/[&<>"']/g, (sign) => `&#${sign.charCodeAt(0)};`);

const unescapeXml = (text: string) =>
  text
    .replace(/&#(\d+);/g, (_, code) => String.fromCharCode(Number(code)))
    .replace(
      /&(lt|gt|quot|apos);/g,
      (_, name: string) => ({ lt: '<', gt: '>', quot: '"', apos: "'" })[name] ?? '',
    )
    .replaceAll('&amp;', '&');

/** The contents of all elements of this name, whatever prefix the camera gives them. */
function elements(xml: string, name: string): { attributes: string; content: string }[] {
  const pattern = new RegExp(`<(?:[\\w-]+:)?${name}(\\s[^>]*)?>([\\s\\S]*?)</(?:[\\w-]+:)?${name}>`, 'g');
  return [...xml.matchAll(pattern)].map(([, attributes = '', content = '']) => ({ attributes, content }));
}

const textOf = (xml: string, name: string) => unescapeXml(elements(xml, name)[0]?.content.trim() ?? '');

/** Cameras name themselves by addresses that may not be reached from here: only the path counts. */
const sameHost = ({ host, port }: CameraLogin, address: string) =>
  `http://${host}:${port}${new URL(address || '/onvif/device_service', 'http://camera').pathname}`;

/** The password goes as a digest with the camera's own time, which may be years off. */
function loginHeader({ username, password }: CameraLogin, clockOffMs: number): string {
  if (!username) return '';
  const nonce = randomBytes(16);
  const created = new Date(Date.now() + clockOffMs).toISOString();
  const digest = createHash('sha1').update(nonce).update(created).update(password).digest('base64');
  return `<s:Header><Security xmlns="${SECURITY}-wssecurity-secext-1.0.xsd"><UsernameToken>
<Username>${escapeXml(username)}</Username>
<Password Type="${SECURITY}-username-token-profile-1.0#PasswordDigest">${digest}</Password>
<Nonce EncodingType="${SECURITY}-soap-message-security-1.0#Base64Binary">${nonce.toString('base64')}</Nonce>
<Created xmlns="${SECURITY}-wssecurity-utility-1.0.xsd">${created}</Created>
</UsernameToken></Security></s:Header>`;
}

async function ask(service: string, body: string, header = ''): Promise<string> {
  const answer = await fetch(service, {
    method: 'POST',
    headers: { 'Content-Type': 'application/soap+xml; charset=utf-8' },
    body: `<?xml version="1.0" encoding="utf-8"?>
<s:Envelope xmlns:s="http://www.w3.org/2003/05/soap-envelope">${header}<s:Body>${body}</s:Body></s:Envelope>`,
    signal: AbortSignal.timeout(PATIENCE_MS),
  });
  const text = await boundedAnswer(answer).text();
  if (answer.status === 401 || /NotAuthorized|FailedAuthentication/i.test(text)) throw new LoginRefused();
  if (!answer.ok) throw new Error(`The camera answers with HTTP ${answer.status}`);
  return text;
}

/** How far the camera's clock is ahead. */
async function clockOff(device: string): Promise<number> {
  const answer = await ask(device, `<GetSystemDateAndTime xmlns="${DEVICE}"/>`).catch(() => '');
  const utc = elements(answer, 'UTCDateTime')[0]?.content ?? '';
  const [year, month, day, hour, minute, second] = ['Year', 'Month', 'Day', 'Hour', 'Minute', 'Second'].map(
    (name) => Number(textOf(utc, name)),
  ) as [number, number, number, number, number, number];
  return year ? Date.UTC(year, month - 1, day, hour, minute, second) - Date.now() : 0;
}

/** The camera's eyes, those that can't move first. */
export async function findEyes(login: CameraLogin): Promise<CameraEye[]> {
  const device = sameHost(login, '');
  const clock = await clockOff(device);
  const asked = (service: string, body: string) => ask(service, body, loginHeader(login, clock));
  const capabilities = await asked(
    device,
    `<GetCapabilities xmlns="${DEVICE}"><Category>All</Category></GetCapabilities>`,
  );
  const serviceOf = (name: string) => textOf(elements(capabilities, name)[0]?.content ?? '', 'XAddr');
  const media = sameHost(login, serviceOf('Media'));
  const profiles = elements(await asked(media, `<GetProfiles xmlns="${MEDIA}"/>`), 'Profiles').map(
    ({ attributes, content }) => ({
      token: /\btoken="([^"]*)"/.exec(attributes)?.[1] ?? '',
      source: textOf(content, 'SourceToken'),
      width: Number(textOf(elements(content, 'VideoEncoderConfiguration')[0]?.content ?? '', 'Width')),
      canMove: elements(content, 'PTZConfiguration').length > 0,
    }),
  );
  const eyes = [...new Set(profiles.map(({ source }) => source))].map((source) => {
    const own = profiles.filter((profile) => profile.source === source).sort((a, b) => a.width - b.width);
    const best = own.find(({ width }) => width >= WIDTH) ?? own.at(-1);
    return { token: best?.token ?? '', canMove: own.some(({ canMove }) => canMove) };
  });
  return Promise.all(
    eyes
      .sort((a, b) => Number(a.canMove) - Number(b.canMove))
      .map(async ({ token, canMove }) => {
        const uri = await asked(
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

/** The zoom of most cameras that move. */
const MOST_ZOOM = 32;

/** Turns a movable eye, which is mounted so that it looks ahead at rest. */
export async function pointEye(
  login: CameraLogin,
  { service, profile }: { service: string; profile: string },
  { panDeg, zoom }: { panDeg: number; zoom: number },
): Promise<void> {
  const clock = await clockOff(sameHost(login, ''));
  await ask(
    service,
    `<AbsoluteMove xmlns="${PTZ}"><ProfileToken>${profile}</ProfileToken><Position>
<PanTilt xmlns="${SCHEMA}" x="${(panDeg / 180).toFixed(4)}" y="0"/><Zoom xmlns="${SCHEMA}" x="${Math.min(1, zoom / MOST_ZOOM).toFixed(3)}"/>
</Position></AbsoluteMove>`,
    loginHeader(login, clock),
  );
}
