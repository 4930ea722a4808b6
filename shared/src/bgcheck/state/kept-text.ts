import type { StoreApi } from 'zustand';
import { keepEntries } from '@/core/storage/kept-entries';
import type { Checks } from './types';

/** What is typed stays until it has been handed in, whatever screen is looked at meanwhile; gives the way to stop. */
export const keepText = ({ getState, setState, subscribe }: StoreApi<Checks>, userId: string): (() => void) =>
  keepEntries<{ text: string }>({
    prefix: `checks_${userId}_`,
    restore: ({ home }) => {
      // The page's address may name a company, and somebody may have begun already.
      if (home && !getState().text) setState({ text: home.text });
    },
    read: (): Record<string, { text: string }> => {
      const { text } = getState();
      return text.trim() ? { home: { text } } : {};
    },
    subscribe,
  });
