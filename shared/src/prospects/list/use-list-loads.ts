import { useStreamState } from '@/conversation/use-chat-messages';
import { useNavigationContext } from '@/navigation/navigation-context';
import { emitCrossPlatformEvent } from '@/platform/events';
import { useCustomerContext } from '../store/store';
import type { CompanyCardListProps } from './props';

/** Loading state of the list, and the result of its last load. */
export function useListLoads(props: CompanyCardListProps, isFiltered: boolean) {
  const { inChatCard, externalList, trashMode, hideLoadMoreIndicator } = props;
  // Otherwise the parent loads the companies, for example the recycle bin.
  const usesStore = !externalList && !trashMode;
  const usesWholeList = usesStore && !hideLoadMoreIndicator;
  const isBootstrapping = useCustomerContext(
    (state) =>
      usesStore && (inChatCard ? state.chatCardCompaniesBootstrapping : state.companiesBootstrapping),
  );
  const isLoadingMore = useCustomerContext(
    (state) =>
      usesWholeList && (inChatCard ? state.chatCardCompaniesLoadingMore : state.companiesLoadingMore),
  );
  const hasFailed = useCustomerContext(
    (state) => usesWholeList && (inChatCard ? state.chatCardCompaniesFailed : state.companiesFailed),
  );
  const isComplete = useCustomerContext((state) =>
    inChatCard ? state.chatCardCompaniesComplete : state.companiesComplete,
  );
  const refresh = useCustomerContext((state) => state.refreshCompanies);
  const chatId = useNavigationContext((state) => state.selectedConversationId);
  const isAnswering = useStreamState(chatId, (state) => state.isGenerating);
  // An answer can take minutes. An empty search, group (with its own `emptyText`) or recycle bin is shown as empty
  // meanwhile, not as loading.
  const isSubset = !inChatCard && (isFiltered || trashMode || props.emptyText);
  const isEmptySubset = isSubset && !props.companies.length;
  return {
    isBootstrapping,
    isLoadingMore,
    hasFailed,
    /** The first complete load is still running. */
    isGrowing: isLoadingMore && !isComplete,
    /** The visible list was complete once, but may be outdated. */
    isComplete,
    // The store knows the current card and reads it again after this event.
    retry: () => (inChatCard ? emitCrossPlatformEvent('customer:refreshCompanies') : void refresh()),
    /** The open chat is answering, so more companies may be found. */
    isGenerating: isAnswering && !externalList && !isEmptySubset,
  };
}
export type ListLoads = ReturnType<typeof useListLoads>;
