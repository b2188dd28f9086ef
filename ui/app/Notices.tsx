import { ActionIcon, Button } from '@mantine/core';
import { X } from 'lucide-react';
import { useText } from '../core/i18n/texts';
import { Notice } from '../core/kit/signals';
import { common } from '../core/kit/texts';
import { useProblems } from '../core/store/problems';

/** What went wrong behind the sailor's back, across the window until it is put away. */
export function Notices() {
  const t = useText();
  const { problems, putAway } = useProblems();
  return problems.map(({ id, text, values, action }) => (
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
          <ActionIcon size={24} aria-label={t(common.close)} onClick={() => putAway(id)}>
            <X size={14} />
          </ActionIcon>
        </>
      }
    >
      {t(text, values)}
    </Notice>
  ));
}
