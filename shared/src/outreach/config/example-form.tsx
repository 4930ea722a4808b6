import { useState, type ReactNode } from 'react';
import { deepPatch, type DeepPartial } from '@/platform/deep-patch';
import { mergeOutreachPromptSlots } from '../model/default-form';
import type { OutreachPromptSlots, StoredOutreachPromptSlots } from '../model/form';

/** Form state for examples in the gallery and tests. */
export function useExampleSlots(stored: StoredOutreachPromptSlots = {}) {
  const [slots, setSlots] = useState(() => mergeOutreachPromptSlots(stored));
  const update = (change: DeepPartial<OutreachPromptSlots>) =>
    setSlots((current) => deepPatch(current, change));
  return [slots, update] as const;
}

export const Drawer = ({ width, children }: { width: number; children: ReactNode }) => (
  <div style={{ width, padding: 16, background: 'var(--c-bg-15)', boxSizing: 'border-box' }}>{children}</div>
);
