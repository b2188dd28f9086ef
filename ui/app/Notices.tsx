import { ActionIcon, Button } from '@mantine/core';
import { X } from 'lucide-react';
import { useText } from '../core/i18n/texts';
import { Notice } from '../core/kit/signals';
import { common } from '../core/kit/texts';
import { type Problem, useProblems } from '../core/store/problems';

/**
 * Whether two problems have the same text. On a full disk, for example, saving the settings and saving the logs fail with the
 * same message.
 */
const hasSameText = (a: Problem) => (b: Problem) =>
  a.id === b.id || (a.text === b.text && !a.values && !b.values);

/** The reported problems, as strips across the window until the user closes them. Equal texts are shown once. */
export function Notices() {
  const t = useText();
  const { problems, putAway } = useProblems();
  const distinctProblems = problems.filter((problem, i) => problems.findIndex(hasSameText(problem)) === i);
  const close = (problem: Problem) => {
    for (const { id, onClose } of problems.filter(hasSameText(problem))) {
      putAway(id);
      onClose?.();
    }
  };
  return distinctProblems.map((problem) => {
    const { id, signal = 'warn', text, values, action } = problem;
    return (
      <Notice
        key={id}
        signal={signal}
        strip
        action={
          <>
            {action && (
              <Button size="xs" flex="none" onClick={action.run}>
                {t(action.label)}
              </Button>
            )}
            <ActionIcon size={24} aria-label={t(common.close)} onClick={() => close(problem)}>
              <X size={14} />
            </ActionIcon>
          </>
        }
      >
        {t(text, values)}
      </Notice>
    );
  });
}
