import { useDeferredValue, useEffect, useMemo, useState } from 'react';
import { buildCompanyBasicQuote } from '@/conversation/company-quote';
import { LoadingComponent } from '@/design/controls/loading';
import { applyProspectAdvancedFilter } from '../filter/apply';
import { applyProspectTextSearch } from '../filter/search';
import { withoutDeleted } from '../filter/without-deleted';
import { isValidSelectedChatId } from '../profile/company-detail-layout';
import type { ChatComposerRequest } from '@/conversation/composer-request';
import { useChatComposer } from '../profile/use-chat-composer';
import { useIsOwnScope } from '../rules/use-own-scope';
import { useScopedProspectTags } from '../rules/use-scoped-tags';
import { useCustomerContext, useCustomerStore } from '../store/store';
import { readChatCardListQuery, writeChatCardListQuery } from './card-queries';
import { changeLifecycle } from './selection/change-lifecycle';
import { CompanyCardList } from './CompanyCardList';
import type { ChatCardScopedCompanyListProps } from './props';
import { useFoundCompanies } from './use-found-companies';
import { useMoreCustomers } from './use-more-customers';

/** The companies that one answer has found, and those that it still finds. Another card brings its own search. */
export const ChatCardScopedCompanyList = (props: ChatCardScopedCompanyListProps) => (
  <CardList key={props.chatCardId} {...props} />
);

function CardList({
  chatCardId,
  isSending = false,
  searchQuery: givenSearch = '',
  onSearchQueryChange,
  advancedFilter: givenFilter,
  onAdvancedFilterChange,
  availableTags,
  onTrashCompanies,
  onRestoreCompanies,
  onOpenChatComposer,
  ...list
}: ChatCardScopedCompanyListProps) {
  const store = useCustomerStore();
  const ofCard = useFoundCompanies(chatCardId, list.selectedChatId);
  // An administrator's store holds the tags of all members. A colleague's chat may be open without the colleague being chosen.
  const ownersTags = useScopedProspectTags(
    useCustomerContext((state) => state.tags),
    ofCard?.[0]?.user_id,
  );

  const [own, setOwn] = useState(() => readChatCardListQuery(store, chatCardId));
  const searchQuery = onSearchQueryChange ? givenSearch : own.searchQuery;
  const chosenFilter = (onAdvancedFilterChange && givenFilter) || own.advancedFilter;
  const advancedFilter = useMemo(() => withoutDeleted(chosenFilter, ownersTags), [chosenFilter, ownersTags]);
  const isRemembered = !onSearchQueryChange || !onAdvancedFilterChange;
  useEffect(() => {
    if (isRemembered) writeChatCardListQuery(store, chatCardId, { searchQuery, advancedFilter });
  }, [isRemembered, store, chatCardId, searchQuery, advancedFilter]);

  const wanted = useDeferredValue(searchQuery);
  const shown = useMemo(
    () => applyProspectTextSearch(applyProspectAdvancedFilter(ofCard ?? [], advancedFilter), wanted),
    [ofCard, advancedFilter, wanted],
  );
  const askForMore = useMoreCustomers(list.selectedChatId, isSending);
  // A colleague's chat can only be read.
  const isOwn = useIsOwnScope(list.selectedChatId);
  // Rows do not know in which chat they stand; where no composer is at hand, the chat's own screen has one.
  const openChat = useChatComposer();
  const ask = (request: ChatComposerRequest) => {
    const isKnown = isValidSelectedChatId(list.selectedChatId);
    (onOpenChatComposer ?? openChat)({
      ...request,
      forceNewChat: !isKnown,
      ...(isKnown && { targetConversationId: list.selectedChatId ?? undefined }),
    });
  };
  const change = (kind: 'trash' | 'restore') => async (ids: readonly number[]) =>
    !!(await changeLifecycle(store, kind, ids))?.size;

  if (!ofCard) return <LoadingComponent isModal={false} displayText="潜客加载中..." />;
  return (
    <CompanyCardList
      {...list}
      inChatCard
      companies={shown}
      filterOptionCompanies={ofCard}
      availableTags={availableTags?.length ? availableTags : ownersTags}
      searchQuery={searchQuery}
      onSearchQueryChange={
        onSearchQueryChange ?? ((text) => setOwn((now) => ({ ...now, searchQuery: text })))
      }
      advancedFilter={advancedFilter}
      onAdvancedFilterChange={
        onAdvancedFilterChange ?? ((filter) => setOwn((now) => ({ ...now, advancedFilter: filter })))
      }
      listFilterKey={`${chatCardId}|${wanted}|${JSON.stringify(advancedFilter)}`}
      onTrashCompanies={onTrashCompanies ?? change('trash')}
      onRestoreCompanies={onRestoreCompanies ?? change('restore')}
      onRequestMoreCustomers={isOwn ? askForMore : undefined}
      onOpenChatComposer={ask}
      onBatchQuoteFollowUp={(chosen) =>
        ask({ quotes: chosen.map(buildCompanyBasicQuote), forceNewChat: false })
      }
    />
  );
}
