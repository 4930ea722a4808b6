import { useEffect, useState } from 'react';
import { useIsPhone } from '@/design/theme';
import { useHistoryState } from '@/routing/use-history-state';
import type { Choice } from './choice';
import type { ChosenGroup } from './use-groups';

/** What narrows the list of prospects. */
interface LeftList {
  choice: Choice;
  search: string;
  group: ChosenGroup | null;
}
const useNote = () => useHistoryState<LeftList>('prospects');

/** The list as it was when it was loaded anew, or when a phone left it for a company's page. */
export function useLeftList(): LeftList | undefined {
  const note = useNote();
  return useState(() => note.read())[0];
}

/** On a phone every way back finds the list again; elsewhere whoever has left it finds all companies, and only a reload keeps it. */
export function useKeptList({ choice, search, group }: LeftList): void {
  const isPhone = useIsPhone();
  const note = useNote();
  useEffect(() => {
    const keep = () => note.write({ choice, search, group });
    if (isPhone) return keep();
    note.write(undefined);
    window.addEventListener('beforeunload', keep);
    return () => window.removeEventListener('beforeunload', keep);
  }, [isPhone, note, choice, search, group]);
}
