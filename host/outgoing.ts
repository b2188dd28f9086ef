import { Fault, type Words, wordsOf } from '../common/fault';

/** The User-Agent header: free services want programs to identify themselves. */
export const USER_AGENT = 'Brivanta-Desktop/1.0';

/** Why a request failed. An error of `fetch` carries the reason in its `cause`. */
export function failureReason(error: unknown): Words {
  const { cause } = Object(error) as { cause?: NodeJS.ErrnoException };
  if (error instanceof Fault || !cause?.message) return wordsOf(error);
  if (cause.code === 'UND_ERR_SOCKET') return ['The connection broke off', 'La connexion a été coupée'];
  return wordsOf(cause);
}

/** The network's login page came in place of the data. */
export const LOGIN_PAGE: Words = [
  'The network sent a web page instead of the data. Does it need a login?',
  'Le réseau a renvoyé une page web au lieu des données. Faut-il s’y identifier ?',
];
