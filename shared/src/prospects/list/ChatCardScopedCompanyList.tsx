import { useDeferredValue, useEffect, useMemo, useState } from 'react';
import { buildCompanyBasicQuote } from '@/conversation/company-quote';
import { LoadingComponent } from '@/design/controls/loading';
import { applyProspectAdvancedFilter } from '../filter/apply';
import { applyProspectTextSearch } from '../filter/search';
import { removeDeletedConditions } from '../filter/deleted-conditions';
import { useAllTags, useAreTagsKnown } from '../grouping/use-all-tags';
import { isValidSelectedChatId } from '../profile/company-detail-layout';
import type { ChatComposerRequest } from '@/conversation/composer-request';
import { useChatComposer } from '../profile/use-chat-composer';
import { useIsOwnScope } from '../rules/use-own-scope';
import { useScopedProspectTags } from '../rules/use-scoped-tags';
import { useCustomerStore } from '../store/store';
import { readChatCardListQuery, writeChatCardListQuery } from './card-queries';
import { changeLifecycle } from './selection/change-lifecycle';
import { CompanyCardList } from './CompanyCardList';
import type { ChatCardScopedCompanyListProps } from './props';
import { useFoundCompanies } from './use-found-companies';
import { useMoreCustomers } from './use-more-customers';

/** The companies of a chat card, including those still being found. Each card has its own search. */
export const ChatCardScopedCompanyList = (props: ChatCardScopedCompanyListProps) => (
  <CardList key={props.chatCardId} {...props} />
);

function CardList({
  chatCardId,
  isSending = false,
  searchQuery: parentSearch = '',
  onSearchQueryChange,
  advancedFilter: parentFilter,
  onAdvancedFilterChange,
  availableTags,
  onTrashCompanies,
  onRestoreCompanies,
  onOpenChatComposer,
  ...list
}: ChatCardScopedCompanyListProps) {
  const store = useCustomerStore();
  const cardCompanies = useFoundCompanies(chatCardId, list.selectedChatId);
  // An administrator's store contains the tags of all members, and a colleague's chat can be open without the
  // colleague being selected.
  const ownersTags = useScopedProspectTags(useAllTags(), cardCompanies?.[0]?.user_id);

  const [ownQuery, setOwnQuery] = useState(() => readChatCardListQuery(store, chatCardId));
  const searchQuery = onSearchQueryChange ? parentSearch : ownQuery.searchQuery;
  const chosenFilter = (onAdvancedFilterChange && parentFilter) || ownQuery.advancedFilter;
  const areTagsKnown = useAreTagsKnown();
  const advancedFilter = useMemo(
    () => removeDeletedConditions(chosenFilter, areTagsKnown ? ownersTags : undefined),
    [chosenFilter, areTagsKnown, ownersTags],
  );
  const isOwnQuery = !onSearchQueryChange || !onAdvancedFilterChange;
  useEffect(() => {
    if (isOwnQuery) writeChatCardListQuery(store, chatCardId, { searchQuery, advancedFilter });
  }, [isOwnQuery, store, chatCardId, searchQuery, advancedFilter]);

  const appliedSearch = useDeferredValue(searchQuery);
  const shown = useMemo(
    () =>
      applyProspectTextSearch(
        applyProspectAdvancedFilter(cardCompanies ?? [], advancedFilter),
        appliedSearch,
      ),
    [cardCompanies, advancedFilter, appliedSearch],
  );
  const requestMore = useMoreCustomers(list.selectedChatId, isSending);
  // A colleague's chat is read-only.
  const isOwn = useIsOwnScope(list.selectedChatId);
  // Adds the chat, which the rows do not know. If there is no composer beside the list, the request opens the chat
  // screen.
  const openChat = useChatComposer();
  const openComposer = (request: ChatComposerRequest) => {
    const hasChat = isValidSelectedChatId(list.selectedChatId);
    (onOpenChatComposer ?? openChat)({
      ...request,
      forceNewChat: !hasChat,
      ...(hasChat && { targetConversationId: list.selectedChatId ?? undefined }),
    });
  };
  const change = (kind: 'trash' | 'restore') => async (ids: readonly number[]) =>
    !!(await changeLifecycle(store, kind, ids))?.size;

  if (!cardCompanies) return <LoadingComponent isModal={false} displayText="潜客加载中..." />;
  return (
    <CompanyCardList
      {...list}
      inChatCard
      companies={shown}
      filterOptionCompanies={cardCompanies}
      availableTags={availableTags?.length ? availableTags : ownersTags}
      searchQuery={searchQuery}
      onSearchQueryChange={
        onSearchQueryChange ?? ((text) => setOwnQuery((current) => ({ ...current, searchQuery: text })))
      }
      advancedFilter={advancedFilter}
      onAdvancedFilterChange={
        onAdvancedFilterChange ??
        ((filter) => setOwnQuery((current) => ({ ...current, advancedFilter: filter })))
      }
      listFilterKey={`${chatCardId}|${appliedSearch}|${JSON.stringify(advancedFilter)}`}
      onTrashCompanies={onTrashCompanies ?? change('trash')}
      onRestoreCompanies={onRestoreCompanies ?? change('restore')}
      onRequestMoreCustomers={isOwn ? requestMore : undefined}
      onOpenChatComposer={openComposer}
      onBatchQuoteFollowUp={(chosen) =>
        openComposer({ quotes: chosen.map(buildCompanyBasicQuote), forceNewChat: false })
      }
    />
  );
}
