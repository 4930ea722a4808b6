import { useCallback, useEffect, useMemo } from 'react';
import { isBusyState } from '@/conversation/stream-state';
import { useStreamState } from '@/conversation/use-chat-messages';
import { useAuthContext } from '@/core/auth';
import { useOnReturn } from '@/platform/use-on-return';
import type { ChatId } from '@/conversation/types';
import { companiesOfCard, type Companies } from '../store/company-lists';
import { useCustomerContext, useCustomerStore } from '../store/store';

/** Returns the companies of a chat card; null until they were requested. */
export function useFoundCompanies(chatCardId: number, chatId: ChatId | null | undefined): Companies | null {
  const store = useCustomerStore();
  const companies = useCustomerContext((state) => state.chatCardCompanies);
  const isRequested = useCustomerContext((state) => state.chatCardId === chatCardId);

  // Reads the list again when the answer is complete, to include companies found meanwhile.
  const isAnswering = useStreamState(chatId ?? -1, isBusyState);
  const refresh = useCallback(
    () => void store.getState().refreshCompanies({ chat_card_id: chatCardId, lifecycle: 'all' }),
    [store, chatCardId],
  );
  // Reads the list again after a lost session is restored. For guests, opening the list shows the sign-in form.
  const isSignedIn = useAuthContext((state) => state.isAuthenticated);
  useEffect(() => {
    if (isSignedIn || store.getState().chatCardId !== chatCardId) refresh();
  }, [refresh, isAnswering, isSignedIn, store, chatCardId]);
  // Another device may have changed them.
  useOnReturn(() => {
    if (isSignedIn) refresh();
  });

  return useMemo(
    () => (isRequested ? companiesOfCard(companies, chatCardId) : null),
    [isRequested, companies, chatCardId],
  );
}
