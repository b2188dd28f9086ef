import { ActionIcon, Button } from '@mantine/core';
import { X } from 'lucide-react';
import { useText } from '../core/i18n/texts';
import { Notice } from '../core/kit/signals';
import { common } from '../core/kit/texts';
import { type Problem, useProblems } from '../core/store/problems';

/** On a full disk settings and logs are refused in the same words, which are said once. */
const saysTheSame = (a: Problem) => (b: Problem) =>
  a.id === b.id || (a.text === b.text && !a.values && !b.values);

/** What went wrong behind the sailor's back, across the window until it is put away. */
export function Notices() {
  const t = useText();
  const { problems, putAway } = useProblems();
  const said = problems.filter((problem, i) => problems.findIndex(saysTheSame(problem)) === i);
  const close = (problem: Problem) => {
    for (const { id } of problems.filter(saysTheSame(problem))) putAway(id);
  };
  return said.map((problem) => {
    const { id, text, values, action } = problem;
    return (
      <Notice
        key={id}
        signal="warn"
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
