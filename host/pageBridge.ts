import type { Bridge, Host, LocalService, News, Question } from './localService';

type Member = Bridge[string];

/**
 * Joins what the services offer the page. Returns the members of the page's `desktopBridge`, and the function that answers
 * its requests. Events go to the current window.
 */
export function connectPage(services: readonly LocalService[], { window }: Pick<Host, 'window'>) {
  const bridge: Bridge = Object.assign({}, ...services.map((service) => service.bridge));
  const answers = new Map<string, (...args: never[]) => unknown>();
  const connect = (member: Member): void => {
    if (member === true) return;
    if (isQuestion(member)) answers.set(member.channel, member.answer);
    else if (isNews(member)) member.follow((payload) => window()?.send(member.event, payload));
    else for (const inner of Object.values(member)) connect(inner);
  };
  connect(bridge);
  return {
    bridge,
    async answer(channel: string, args: unknown[]): Promise<unknown> {
      const answer = answers.get(channel);
      if (!answer) throw new Error(`No such channel: ${channel}`);
      return answer(...(args as never[]));
    },
  };
}

const isQuestion = (member: object): member is Question<never[], unknown> =>
  'answer' in member && typeof member.answer === 'function';

const isNews = (member: object): member is News<unknown> =>
  'follow' in member && typeof member.follow === 'function';
