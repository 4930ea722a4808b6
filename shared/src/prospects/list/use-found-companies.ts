import { useCallback, useEffect, useMemo } from 'react';
import { isBusyState } from '@/conversation/stream-state';
import { useStreamState } from '@/conversation/use-chat-messages';
import { useAuthContext } from '@/core/auth';
import { useOnReturn } from '@/platform/use-on-return';
import type { ChatId } from '@/conversation/types';
import { companiesOfCard, type Companies } from '../store/by-id';
import { useCustomerContext, useCustomerStore } from '../store/store';

/** The companies that an answer of a chat has found; null until they have been asked for. */
export function useFoundCompanies(chatCardId: number, chatId: ChatId | null | undefined): Companies | null {
  const store = useCustomerStore();
  const found = useCustomerContext((state) => state.chatCardCompanies);
  const isAsked = useCustomerContext((state) => state.chatCardId === chatCardId);

  // What an answer has found since the list was asked for is there once it is complete.
  const isAnswering = useStreamState(chatId ?? -1, isBusyState);
  const read = useCallback(
    () => void store.getState().refreshCompanies({ chat_card_id: chatCardId, lifecycle: 'all' }),
    [store, chatCardId],
  );
  // Those that a lost session has kept back come once the user has signed in again. Who opens a list without one is asked to.
  const isSignedIn = useAuthContext((state) => state.isAuthenticated);
  useEffect(() => {
    if (isSignedIn || store.getState().chatCardId !== chatCardId) read();
  }, [read, isAnswering, isSignedIn, store, chatCardId]);
  // They may have been grouped or thrown away on another device.
  useOnReturn(() => {
    if (isSignedIn) read();
  });

  return useMemo(() => (isAsked ? companiesOfCard(found, chatCardId) : null), [isAsked, found, chatCardId]);
}
