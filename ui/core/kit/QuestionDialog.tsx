import { Button, Group, TextInput } from '@mantine/core';
import { type FormEvent, useState } from 'react';
import { useText } from '../i18n/texts';
import { Dialog } from './Dialog';
import { type Asked, OTHER, useQuestion } from './questions';
import { common } from './texts';

/** Stands once in the window and shows whatever is being asked. */
export function QuestionDialog() {
  const asked = useQuestion((s) => s.asked);
  return (
    <Dialog opened={asked !== null} onClose={() => asked?.answer(null)} title={asked?.title} size={400}>
      {asked && <QuestionForm key={asked.title} {...asked} />}
    </Dialog>
  );
}

function QuestionForm({ body, field, action, refusal, other, destroys, answer }: Asked) {
  const t = useText();
  const [text, setText] = useState(field?.initial ?? '');
  const submit = (event: FormEvent) => {
    event.preventDefault();
    answer(text);
  };
  return (
    <form onSubmit={submit}>
      {body}
      {field && (
        <TextInput
          data-autofocus
          label={field.label}
          value={text}
          onChange={(e) => setText(e.currentTarget.value)}
        />
      )}
      <Group justify="flex-end" gap="sm" mt="md">
        <Button onClick={() => answer(null)} data-autofocus={!field || undefined}>
          {refusal ?? t(common.cancel)}
        </Button>
        {other && <Button onClick={() => answer(OTHER)}>{other}</Button>}
        <Button type="submit" variant="filled" color={destroys ? 'red' : 'blue'}>
          {action}
        </Button>
      </Group>
    </form>
  );
}
