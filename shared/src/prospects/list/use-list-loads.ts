import { useStreamState } from '@/conversation/use-chat-messages';
import { useNavigationContext } from '@/navigation/navigation-context';
import { emitCrossPlatformEvent } from '@/platform/events';
import { useCustomerContext } from '../store/store';
import type { CompanyCardListProps } from './props';

/** What is on its way for this list, and how the last load of its companies ended. */
export function useListLoads({
  inChatCard,
  externalList,
  trashMode,
  hideLoadMoreIndicator,
}: CompanyCardListProps) {
  // The recycle bin is read by whoever shows it.
  const isStores = !externalList && !trashMode;
  // A chosen group is read apart, and tells its own failures.
  const isWhole = isStores && !hideLoadMoreIndicator;
  const isBootstrapping = useCustomerContext(
    (state) => isStores && (inChatCard ? state.chatCardCompaniesBootstrapping : state.companiesBootstrapping),
  );
  const isLoadingMore = useCustomerContext(
    (state) => isWhole && (inChatCard ? state.chatCardCompaniesLoadingMore : state.companiesLoadingMore),
  );
  const hasFailed = useCustomerContext(
    (state) => isWhole && (inChatCard ? state.chatCardCompaniesFailed : state.companiesFailed),
  );
  const isComplete = useCustomerContext((state) => inChatCard || state.companiesComplete);
  const refresh = useCustomerContext((state) => state.refreshCompanies);
  const chatId = useNavigationContext((state) => state.selectedConversationId);
  const isAnswering = useStreamState(chatId, (state) => state.isGenerating);
  return {
    isBootstrapping,
    isLoadingMore,
    /** The list has never been whole yet, and more of it is on its way. */
    isGrowing: isLoadingMore && !isComplete,
    hasFailed,
    /** What is on show was complete once; it may have changed since. */
    isComplete,
    // Which card is on show is the store's to know: it hears the event and reads that one again.
    retry: () => (inChatCard ? emitCrossPlatformEvent('customer:refreshCompanies') : void refresh()),
    /** The open chat is being answered: more companies may come. */
    isGenerating: isAnswering && !externalList,
  };
}
