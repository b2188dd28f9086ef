import { contentLanguage } from '../i18n/language';
import { type Message, type Text, textsIn, type Values } from '../i18n/texts';

export interface AlarmNotification {
  title: Text | Message;
  /** With `{{name}}` places for the alarm's values. */
  body: Text | Message;
  /** A later one with the same tag takes its place. */
  tag: string;
  /** Stays until the sailor has seen it. */
  stays?: boolean;
}

/** By their tags. */
const shown = new Map<string, Notification>();

const canNotify = () => 'Notification' in globalThis;

/** Whether the system shows notifications of this program. */
export const mayNotify = () => canNotify() && Notification.permission === 'granted';

/** The system's own notification, where the sailor has allowed it. */
export function notify({ title, body, tag, stays = true }: AlarmNotification, values: Values = {}): void {
  if (!mayNotify()) return;
  const t = textsIn(contentLanguage());
  // Without `renotify` a new alarm would take the place of the old notification without a sound.
  const options: NotificationOptions & { renotify: boolean } = {
    body: t(body, values),
    icon: '/icon.svg',
    tag,
    renotify: true,
    requireInteraction: stays,
  };
  try {
    shown.set(tag, new Notification(t(title), options));
  } catch {
    // Some systems only let an installed program notify. The window shows the alarm all the same.
  }
}

/** Takes it off the screen, with the alarm that it told of. */
export function endNotification({ tag }: Pick<AlarmNotification, 'tag'>): void {
  shown.get(tag)?.close();
  shown.delete(tag);
}

/** True when the sailor has just allowed notifications. */
export async function askToNotify(): Promise<boolean> {
  if (!canNotify() || Notification.permission !== 'default') return false;
  return (await Notification.requestPermission()) === 'granted';
}
