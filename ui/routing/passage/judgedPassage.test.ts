import { expect, test } from 'vitest';
import { placeOnLeg } from '../../../common/sphere';
import { forecastForTests, type HourForTest } from '../../weather/at/forecastForTests';
import { CRUISER } from '../router/passagesForTests';
import { biscayPassage, CORUNNA, RUN, USHANT } from './biscayForTests';
import { judgedPassage } from './judgedPassage';
import { judgingForTests } from './judgingForTests';
import { simulatePassage } from './simulatePassage';

test.each<[string, HourForTest, string | undefined]>([
  ['with a whole forecast', {}, undefined],
  ['without waves for two hours', { wavesM: null }, 'seaUnknown'],
  ['without gusts for two hours', { gustKn: null }, 'gustUnknown'],
])('the verdict on a passage %s is the same whichever hours they are', (_, missing, reason) => {
  for (const first of [10, 11, 12]) {
    const points = Array.from({ length: 31 }, (_, i) =>
      forecastForTests(placeOnLeg(USHANT, CORUNNA, i / 30), RUN, (hour) =>
        hour === first || hour === first + 1 ? missing : {},
      ),
    );
    const onHand = { file: null, areas: [], points };
    const passage = simulatePassage(biscayPassage(null, { polar: CRUISER, onHand }));
    expect(judgedPassage(passage, judgingForTests(RUN)).reason).toBe(reason);
  }
});
