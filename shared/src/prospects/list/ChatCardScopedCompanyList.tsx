import { useDeferredValue, useEffect, useMemo, useState } from 'react';
import { buildCompanyBasicQuote } from '@/conversation/company-quote';
import type { ChatComposerRequest } from '@/conversation/composer-request';
import { LoadingComponent } from '@/design/controls/loading';
import type { LifecycleAction } from '../data/calls/companies';
import { applyProspectAdvancedFilter } from '../filter/apply';
import { removeDeletedTagsAndGroups } from '../filter/deleted-conditions';
import { applyProspectTextSearch } from '../filter/search';
import { useAllTags, useAreTagsKnown } from '../grouping/use-all-tags';
import { isValidSelectedChatId } from '../profile/valid-chat-id';
import { useChatComposer } from '../profile/use-chat-composer';
import { useIsOwnScope } from '../rules/use-is-own-scope';
import { useScopedProspectTags } from '../rules/use-scoped-tags';
import { useCustomerStore } from '../store/store';
import { readChatCardListQuery, writeChatCardListQuery } from './card-queries';
import { CompanyCardList } from './CompanyCardList';
import type { ChatCardScopedCompanyListProps } from './props';
import { changeLifecycle } from './selection/change-lifecycle';
import { useFoundCompanies } from './use-found-companies';
import { useMoreCustomers } from './use-more-customers';

/** The companies of a chat card, including those still being found. Each card has its own search. */
export const ChatCardScopedCompanyList = (props: ChatCardScopedCompanyListProps) => (
  <CardList key={props.chatCardId} {...props} />
);

function CardList({
  chatCardId,
  onTrashCompanies,
  onOpenChatComposer,
  ...list
}: ChatCardScopedCompanyListProps) {
  const { selectedChatId } = list;
  const store = useCustomerStore();
  const companies = useFoundCompanies(chatCardId, selectedChatId);
  // An administrator's store contains the tags of all members, and a colleague's chat can be open without the
  // colleague being selected.
  const ownersTags = useScopedProspectTags(useAllTags(), companies?.[0]?.user_id);

  const [{ searchQuery, advancedFilter: chosenFilter }, setQuery] = useState(() =>
    readChatCardListQuery(store, chatCardId),
  );
  const areTagsKnown = useAreTagsKnown();
  const advancedFilter = useMemo(
    () => removeDeletedTagsAndGroups(chosenFilter, areTagsKnown ? ownersTags : undefined),
    [chosenFilter, areTagsKnown, ownersTags],
  );
  useEffect(
    () => writeChatCardListQuery(store, chatCardId, { searchQuery, advancedFilter }),
    [store, chatCardId, searchQuery, advancedFilter],
  );
  const appliedSearch = useDeferredValue(searchQuery);
  const shown = useMemo(
    () =>
      applyProspectTextSearch(applyProspectAdvancedFilter(companies ?? [], advancedFilter), appliedSearch),
    [companies, advancedFilter, appliedSearch],
  );

  const requestMore = useMoreCustomers(selectedChatId);
  // A colleague's chat is read-only.
  const isOwn = useIsOwnScope(selectedChatId);
  // If there is no composer beside the list, the request opens the chat screen.
  const openChat = useChatComposer();
  const openComposer = (request: ChatComposerRequest) => {
    const hasChat = isValidSelectedChatId(selectedChatId);
    (onOpenChatComposer ?? openChat)({
      ...request,
      forceNewChat: !hasChat,
      ...(hasChat && { targetConversationId: selectedChatId ?? undefined }),
    });
  };
  const change = (action: LifecycleAction) => async (ids: readonly number[]) =>
    !!(await changeLifecycle(store, action, ids))?.size;

  if (!companies) return <LoadingComponent isModal={false} displayText="潜客加载中..." />;
  return (
    <CompanyCardList
      {...list}
      inChatCard
      companies={shown}
      filterOptionCompanies={companies}
      availableTags={ownersTags}
      searchQuery={searchQuery}
      onSearchQueryChange={(text) => setQuery((current) => ({ ...current, searchQuery: text }))}
      advancedFilter={advancedFilter}
      onAdvancedFilterChange={(filter) => setQuery((current) => ({ ...current, advancedFilter: filter }))}
      listFilterKey={`${chatCardId}|${appliedSearch}|${JSON.stringify(advancedFilter)}`}
      onTrashCompanies={onTrashCompanies ?? change('trash')}
      onRestoreCompanies={change('restore')}
      onRequestMoreCustomers={isOwn ? requestMore : undefined}
      onOpenChatComposer={openComposer}
      onBatchQuoteFollowUp={(chosen) =>
        openComposer({ quotes: chosen.map(buildCompanyBasicQuote), forceNewChat: false })
      }
    />
  );
}
