import { create } from 'zustand';
import type { AnswerState } from '../net/answer';

/** How it stands with what each layer, tab and panel shows, by its id. What asks for nothing isn't here. */
export const useViewStates = create<Readonly<Record<string, AnswerState | null>>>()(() => ({}));
