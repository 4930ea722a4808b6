import { memo, type ComponentType } from 'react';
import type { AgentPromptSlots } from '../model/record';
import type { AgentSectionProps } from './props';

/** Memoizes a section so that it re-renders only when its own parts of the form change, which keeps typing fast. */
export const memoSection = (
  Section: ComponentType<AgentSectionProps>,
  ...parts: (keyof AgentPromptSlots)[]
): ComponentType<AgentSectionProps> =>
  memo(
    Section,
    (before, now) =>
      parts.every((part) => before.form.prompt_slots[part] === now.form.prompt_slots[part]) &&
      before.readOnly === now.readOnly &&
      before.showErrors === now.showErrors &&
      (!now.showErrors || before.validation === now.validation),
  );
