import { contentLanguage } from '../i18n/language';
import { type Message, type Text, textsIn, type Values } from '../i18n/texts';

export interface AlarmNotification {
  title: Text | Message;
  /** May have `{{name}}` placeholders for the alarm's values. */
  body: Text | Message;
  /** A later notification with the same tag replaces this one. */
  tag: string;
  /** Stays on the screen until the user closes it; true by default. */
  stays?: boolean;
}

/** The notifications on the screen, by tag. */
const shownNotifications = new Map<string, Notification>();

const canNotify = () => 'Notification' in globalThis;

/** Whether the user has allowed notifications. */
export const mayNotify = () => canNotify() && Notification.permission === 'granted';

/** Shows a notification of the operating system, if the user has allowed them. */
export function notify({ title, body, tag, stays = true }: AlarmNotification, values: Values = {}): void {
  if (!mayNotify()) return;
  const t = textsIn(contentLanguage());
  // Without `renotify` a new alarm would replace the old notification silently.
  const options: NotificationOptions & { renotify: boolean } = {
    body: t(body, values),
    icon: '/icon.svg',
    tag,
    renotify: true,
    requireInteraction: stays,
  };
  try {
    shownNotifications.set(tag, new Notification(t(title), options));
  } catch {
    // Android allows only the interceptor to notify. It brings the page to the front when the notification is pressed.
    void interceptor()?.then((registration) => registration.showNotification(t(title), options));
  }
}

const interceptor = () => globalThis.navigator?.serviceWorker?.ready;

/** Removes a notification from the screen, once its alarm has ended or was silenced. */
export function endNotification({ tag }: Pick<AlarmNotification, 'tag'>): void {
  shownNotifications.get(tag)?.close();
  if (shownNotifications.delete(tag) || !mayNotify()) return;
  void interceptor()
    ?.then((registration) => registration.getNotifications({ tag }))
    .then((notifications) => {
      for (const notification of notifications) notification.close();
    });
}

/** Asks the user to allow notifications, unless he has decided already. Returns true if he has just allowed them. */
export async function askToNotify(): Promise<boolean> {
  if (!canNotify() || Notification.permission !== 'default') return false;
  return (await Notification.requestPermission()) === 'granted';
}
