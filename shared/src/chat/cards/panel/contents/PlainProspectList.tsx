import { MapPin, Quote, UserRound } from 'lucide-react';
import { useEffect, useState } from 'react';
import { IconButton } from '@/design/controls/button';
import { GeneralSearchInput } from '@/design/controls/field';
import { EmptyNotice, LoadFailure, LoadingComponent } from '@/design/controls/loading';
import { ListRow, RowList } from '@/design/screen';
import type { ProspectCompany } from '@/prospects/data/company';
import { useCustomerContext } from '@/prospects/store/store';
import { useSharingContext } from '@/team/sharing/store';
import { buildCompanyBasicQuote } from '@/conversation/company-quote';
import { useStreamState } from '@/conversation/use-chat-messages';
import { useKeptScroll } from '../kept-scroll';
import type { ProspectListProps } from '../slots';
import { contactsInShort, matches, nameOf, placeOf, tradeInShort } from './company-facts';
import styles from './contents.module.css';

const SEARCH_FROM = 8;
const isThere = (company: ProspectCompany): boolean => !company.is_deleted;

/** The companies that one search found. */
export function PlainProspectList(props: ProspectListProps) {
  const { cardId, chatId, shared, onOpenCompany, onOpenComposer } = props;
  const list = useCustomerContext((state) => state.cardLists[cardId]);
  const refreshList = useCustomerContext((state) => state.refreshCardList);
  const refreshShared = useSharingContext((state) => state.refreshSharingCompanies);
  const sharedFailed = useSharingContext((state) => state.sharingCompaniesFailed);
  const [search, setSearch] = useState('');
  const scroller = useKeptScroll();
  const isShared = shared !== null;
  // A running answer may still add companies: the list is read again once it is complete.
  const isRunning = useStreamState(chatId, (state) => state.isGenerating || state.isReconnecting);
  useEffect(() => {
    if (!isShared) void refreshList(cardId);
  }, [refreshList, cardId, isShared, isRunning]);
  const retry = () => void (isShared ? refreshShared() : refreshList(cardId));

  const companies = (shared ?? list?.companies ?? []).filter(isThere);
  const phase = isShared ? (sharedFailed ? 'failed' : 'ready') : (list?.phase ?? 'loading');
  if (!companies.length) {
    if (phase === 'loading') return <LoadingComponent isModal={false} displayText="潜客加载中..." />;
    if (phase === 'failed') return <LoadFailure fills text="潜客列表加载失败" onRetry={retry} />;
    return <EmptyNotice text="这个列表里还没有潜客" />;
  }
  const wanted = search.trim().toLowerCase();
  const shown = wanted ? companies.filter((company) => matches(company, wanted)) : companies;
  const reachable = companies.filter(({ key_contact }) => key_contact?.length).length;
  return (
    <div className={styles.page}>
      <div className={styles.head}>
        <p className={styles.summary}>
          <strong>{companies.length}</strong> 家公司
          {reachable ? <span> · {reachable} 家有联系人</span> : null}
        </p>
        {companies.length >= SEARCH_FROM ? (
          <GeneralSearchInput value={search} onChangeText={setSearch} placeholder="搜索公司、地区或行业" />
        ) : null}
      </div>
      {phase === 'failed' ? (
        <LoadFailure className={styles.stale} text="未能更新，显示的是上次的内容" onRetry={retry} />
      ) : null}
      <div ref={scroller} className={styles.companies}>
        <RowList label="潜客">
          {shown.map((company) => (
            <ListRow
              key={company.id}
              name={nameOf(company)}
              second={[company.industry || company.domain, tradeInShort(company)].filter(Boolean).join(' · ')}
              facts={[
                { Icon: MapPin, text: placeOf(company) },
                { Icon: UserRound, text: contactsInShort(company) },
              ]}
              tools={
                isShared ? null : (
                  <IconButton
                    Icon={Quote}
                    label={`向助手询问 ${nameOf(company)}`}
                    title="引用到对话"
                    onClick={() =>
                      onOpenComposer({
                        quotes: [buildCompanyBasicQuote(company)],
                        targetConversationId: chatId,
                        forceNewChat: false,
                      })
                    }
                  />
                )
              }
              onOpen={() => onOpenCompany(company)}
            />
          ))}
        </RowList>
      </div>
      {shown.length ? null : <EmptyNotice text="没有符合条件的公司" />}
    </div>
  );
}
