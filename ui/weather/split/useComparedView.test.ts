import { expect, test, vi } from 'vitest';
import { advanceShownTime, showTime, useShown } from '../../core/session/useShown';
import { useComparedView } from './useComparedView';

const at = (time: string) => Date.parse(`2026-06-12T${time}:00Z`);

test('while the main chart shows what is left of today, the second one goes along, or keeps its own hour', () => {
  vi.useFakeTimers({ now: at('09:30'), toFake: ['Date'] });
  advanceShownTime(Date.now());
  showTime(Date.now(), 'day');
  advanceShownTime(at('10:01'));
  expect(useComparedView.getState()).toMatchObject({ span: 'day', from: at('10:00') });
  useComparedView.getState().showTime(at('18:00'));
  advanceShownTime(at('11:01'));
  expect(useShown.getState().from).toBe(at('11:00'));
  expect(useComparedView.getState()).toMatchObject({ span: 'hour', at: at('18:00') });
});
