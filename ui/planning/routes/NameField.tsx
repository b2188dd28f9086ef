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

/** Takes a new name on Enter, on its button and when it is left; Escape and an empty name change nothing. */
export function NameField({ name, onRename, onEnd }: NameFieldProps) {
  const t = useText();
  const [text, setText] = useState(name);
  const ended = useRef(false); // removing a focused input fires its blur event
  const end = (typed: string) => {
    if (ended.current) return;
    ended.current = true;
    const renamed = typed.trim();
    if (renamed && renamed !== name) onRename(renamed);
    onEnd();
  };
  const onKeyDown = ({ key }: KeyboardEvent) => {
    if (key === 'Enter') end(text);
    if (key === 'Escape') end(name);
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
      onBlur={() => end(text)}
      rightSection={
        <IconButton icon={Check} label={t(routeList.confirm)} size={24} onPointerDown={() => end(text)} />
      }
    />
  );
}
