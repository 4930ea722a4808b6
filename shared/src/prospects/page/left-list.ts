import { useEffect, useState } from 'react';
import { useIsPhone } from '@/design/theme';
import { useEntryNote } from '@/routing/entry-note';
import type { Choice } from './choice';
import type { ChosenGroup } from './use-groups';

/** What narrows the list of prospects. */
interface LeftList {
  choice: Choice;
  search: string;
  group: ChosenGroup | null;
}
const useNote = () => useEntryNote<LeftList>('prospects');

/** The list as it was when a phone left it for a company's page, or threw it away for another app. */
export function useLeftList(): LeftList | undefined {
  const note = useNote();
  return useState(() => note.read())[0];
}

export function useKeptList({ choice, search, group }: LeftList): void {
  const isPhone = useIsPhone();
  const note = useNote();
  useEffect(() => {
    if (isPhone) note.write({ choice, search, group });
  }, [isPhone, note, choice, search, group]);
}
