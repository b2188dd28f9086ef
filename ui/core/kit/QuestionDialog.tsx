/*
 * Shows the store's current question as a dialog and passes the user's choice to that question's
 * `answer`. Confirming sends the text, the optional extra button sends `OTHER`, and refusing or
 * closing the dialog sends null.
 */
import { Button, Group, TextInput } from '@mantine/core';
import { type FormEvent, useState } from 'react';
import { useText } from '../i18n/texts';
import { Dialog } from './Dialog';
import { type OpenQuestion, OTHER, useQuestion } from './questions';
import { common } from './texts';

/** Shows the current question of `questions.ts`. Rendered once, by the shell. */
export function QuestionDialog() {
  const question = useQuestion((s) => s.current);
  return (
    <Dialog
      opened={question !== null}
      onClose={() => question?.answer(null)}
      title={question?.title}
      size={400}
    >
      {question && <QuestionForm key={question.title} {...question} />}
    </Dialog>
  );
}

/**
 * Keyed by the question's title, so a question with another title gets a new form whose `text`
 * starts from its own `initial`.
 */
function QuestionForm({ body, field, action, refusal, other, destroys, answer }: OpenQuestion) {
  const t = useText();
  const [text, setText] = useState(field?.initial ?? '');
  const submit = (event: FormEvent) => {
    // Otherwise the browser would submit the form itself and reload the page.
    event.preventDefault();
    // Also runs without a field, so confirming gives a string and stays distinct from null.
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
