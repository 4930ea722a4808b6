import { useMemo, useState } from 'react';
import { GeneralSearchInput } from '@/design/controls/field';
import { EmptyNotice, LoadFailure, LoadingComponent } from '@/design/controls/loading';
import { ProspectListPaginationBar } from '@/design/controls/pager';
import { CompanyBasicCard } from '../card/CompanyBasicCard';
import { EMPTY_PROSPECT_ADVANCED_FILTER, isProspectAdvancedFilterActive } from '../filter/model';
import { CompanyDialogsProvider } from '../grouping/CompanyDialogs';
import { sortCompaniesByMode } from '../rules/sort';
import { useCustomerContext } from '../store/store';
import type { CompanyCardListProps } from './props';

export const DESKTOP_PAGE_SIZE = 20;

/** The companies of any screen, in pages of plain rows. */
export function CompanyCardList(props: CompanyCardListProps) {
  const { companies, externalList, trashMode, searchQuery = '', onSearchQueryChange } = props;
  const { advancedFilter = EMPTY_PROSPECT_ADVANCED_FILTER, emptyContent, emptyText } = props;
  const order = useCustomerContext((state) => state.companyListSortMode);
  const isLoading = useCustomerContext((state) => !externalList && state.companiesBootstrapping);
  const hasFailed = useCustomerContext((state) => !externalList && state.companiesFailed);
  const refresh = useCustomerContext((state) => state.refreshCompanies);
  const [wantedPage, setWantedPage] = useState(1);
  const sorted = useMemo(
    () => (trashMode ? companies : sortCompaniesByMode(companies, order)),
    [trashMode, companies, order],
  );
  const totalPages = Math.max(1, Math.ceil(sorted.length / DESKTOP_PAGE_SIZE));
  const page = Math.min(wantedPage, totalPages);
  const shown = sorted.slice((page - 1) * DESKTOP_PAGE_SIZE, page * DESKTOP_PAGE_SIZE);
  const isNarrowed = searchQuery.trim() !== '' || isProspectAdvancedFilterActive(advancedFilter);
  const whenEmpty = isNarrowed
    ? '未找到匹配的潜客，请调整筛选或搜索条件。'
    : trashMode
      ? '回收站为空'
      : (emptyText ?? "暂时还没发现潜客，快去'对话'中发掘吧。");
  return (
    <CompanyDialogsProvider>
      {props.filterHeaderSlot}
      {onSearchQueryChange ? (
        <GeneralSearchInput
          value={searchQuery}
          onChangeText={onSearchQueryChange}
          placeholder="搜索公司名、域名、行业、地址、电话、关键词、联系人、国家、标签等..."
        />
      ) : null}
      {hasFailed ? <LoadFailure text="潜客列表加载失败" onRetry={() => void refresh()} /> : null}
      {shown.length ? (
        <div style={{ display: 'grid', gap: 12 }}>
          {shown.map((company) => (
            <CompanyBasicCard
              key={company.id}
              company={company}
              onOpenDetail={props.disableDetailOpen ? undefined : props.onOpenDetail}
              selectionMode={props.lockSelectionMode ?? props.selectionMode ?? false}
              selectOnCardPress
              selectionBlockReason={props.selectionBlockReason?.(company)}
              readOnly={props.readOnly ?? false}
              presentAsDeleted={trashMode ?? company.is_deleted === true}
            />
          ))}
        </div>
      ) : isLoading ? (
        <LoadingComponent isModal={false} displayText="潜客加载中..." />
      ) : hasFailed ? null : (
        (emptyContent ?? <EmptyNotice text={whenEmpty} />)
      )}
      {props.listFooterSlot}
      {totalPages > 1 ? (
        <ProspectListPaginationBar
          page={page}
          totalPages={totalPages}
          totalCount={sorted.length}
          loading={isLoading}
          onPageChange={setWantedPage}
        />
      ) : null}
    </CompanyDialogsProvider>
  );
}
