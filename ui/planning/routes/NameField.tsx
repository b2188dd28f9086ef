/*
 * Keeps the typed name in local state, so that the caller hears nothing while the user is still
 * typing. Each way of ending goes through `finish`, which reports a new name if there is one and
 * then tells the caller to take the field away.
 */
import { TextInput } from '@mantine/core';
import { Check } from 'lucide-react';
import { type KeyboardEvent, useRef, useState } from 'react';
import { useText } from '../../core/i18n/texts';
import { IconButton } from '../../core/kit/IconButton';
import { routeList } from './routeTexts';

interface NameFieldProps {
  name: string;
  onRename: (name: string) => void;
  onEnd: () => void;
}

/** A text field to rename something. Enter, the button and leaving the field apply the name, Escape cancels. */
export function NameField({ name, onRename, onEnd }: NameFieldProps) {
  const t = useText();
  const [text, setText] = useState(name);
  const hasEnded = useRef(false); // removing a focused input fires another blur event
  const finish = (typedName: string) => {
    // After Escape the late blur would otherwise come back with the typed text and apply it after
    // all.
    if (hasEnded.current) return;
    hasEnded.current = true;
    const newName = typedName.trim();
    // Blank or unchanged text renames nothing: with the name "Kiel", typing " Kiel " trims to the
    // same word. The field still closes.
    if (newName && newName !== name) onRename(newName);
    onEnd();
  };
  const onKeyDown = ({ key }: KeyboardEvent) => {
    if (key === 'Enter') finish(text);
    if (key === 'Escape') finish(name);
  };
  return (
    <TextInput
      ref={(input) => input?.focus()}
      aria-label={t(routeList.name)}
      size="xs"
      value={text}
      onFocus={(event) => event.currentTarget.select()}
      onChange={(event) => setText(event.currentTarget.value)}
      onKeyDown={onKeyDown}
      onBlur={() => finish(text)}
      rightSection={
        <IconButton icon={Check} label={t(routeList.confirm)} size={24} onPointerDown={() => finish(text)} />
      }
    />
  );
}
