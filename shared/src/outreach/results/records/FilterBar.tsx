import { X } from 'lucide-react';
import type { ReactNode } from 'react';
import { loadedData } from '@/core/reading';
import { Button } from '@/design/controls/button';
import { GeneralSearchInput } from '@/design/controls/field';
import { LoadFailure } from '@/design/controls/loading';
import { GeneralSelect } from '@/design/controls/select';
import { useMailboxes } from '../../accounts/use-sending-accounts';
import { EmailRecordsPeriodPicker } from '../../parts/EmailRecordsPeriodPicker';
import { AssistantFilter } from '../AssistantFilter';
import { CompactFilters, type FiltersProps } from './CompactFilters';
import { hasActiveFilter } from './filter';
import { buildFilterChoices } from './filter-choices';
import { formatPeriod } from './labels';
import type { EmailRecordsLayout } from './layout';
import styles from './records.module.css';
import type { Records } from './use-records';

interface FilterBarProps {
  records: Records;
  layout: EmailRecordsLayout;
  agentIds: readonly number[];
  onAgentIdsChange: (ids: number[]) => void;
}

/** The search field and the filters above the list. */
export function FilterBar({ records, layout, agentIds, onAgentIdsChange }: FilterBarProps) {
  const { filter, lastLoadedResponse, applyFilter, clear } = records;
  const { isNarrowToolbar, isShortViewport } = layout;
  const mailboxes = useMailboxes();
  const isAnySet = hasActiveFilter(filter) || agentIds.length > 0;
  const filters: FiltersProps = {
    choices: buildFilterChoices(filter, lastLoadedResponse, loadedData(mailboxes) ?? []),
    period: {
      value: filter,
      label: formatPeriod(records.response, filter),
      // While a later page loads, the filter is unchanged.
      busy: !records.response && !records.failure && records.page === 1,
    },
    isAnySet,
    onFilterChange: applyFilter,
    onClear: clear,
  };
  // Only links from the dashboard set this filter; the button shows that it is active and removes it.
  const sequenceFilter = filter.sequenceNo ? (
    <Button
      className={styles.sequence}
      aria-label={`不再只看第 ${filter.sequenceNo} 封`}
      onClick={() => applyFilter({ sequenceNo: null })}
    >
      第 {filter.sequenceNo} 封
      <X size={14} aria-hidden />
    </Button>
  ) : null;
  const tools = (
    <div className={styles.tools}>
      <GeneralSearchInput
        value={records.searchText}
        onChangeText={records.setSearchText}
        onSubmitEditing={records.search}
        placeholder="搜索邮件 / 客户 / 联系人"
        accessibilityLabel="搜索发信记录"
      />
      {isShortViewport ? (
        <>
          {sequenceFilter}
          <CompactFilters {...filters} />
          {isAnySet ? (
            <Button tone="quiet" size="small" onClick={clear}>
              清空
            </Button>
          ) : null}
        </>
      ) : null}
    </div>
  );
  return (
    <div className={styles.filters}>
      <AssistantFilter
        agents={lastLoadedResponse?.agents ?? []}
        selectedIds={agentIds}
        count={lastLoadedResponse?.agents.length}
        onChange={onAgentIdsChange}
        trailing={isNarrowToolbar ? null : tools}
      />
      {isNarrowToolbar ? tools : null}
      {mailboxes.state === 'failed' ? (
        <LoadFailure text="发信邮箱加载失败，暂时无法按邮箱筛选" onRetry={mailboxes.retry} />
      ) : null}
      {isShortViewport ? null : <FilterMenus {...filters}>{sequenceFilter}</FilterMenus>}
    </div>
  );
}

/** A row with one menu for each filter; low windows have `CompactFilters` instead. */
function FilterMenus({
  choices,
  period,
  isAnySet,
  onFilterChange,
  onClear,
  children,
}: FiltersProps & { children: ReactNode }) {
  return (
    <div className={styles.menus}>
      {choices.map(({ key, caption, listTitle, minWidth, value, options, text, isSet, toFilter }) => (
        <div key={key} className={styles.menu}>
          <GeneralSelect
            caption={caption}
            listLabel={listTitle}
            minListWidth={minWidth}
            value={value}
            text={text}
            options={options}
            isSet={isSet}
            onChange={(next) => onFilterChange(toFilter(next))}
          />
        </div>
      ))}
      <EmailRecordsPeriodPicker
        {...period}
        onChange={(change) => onFilterChange({ start: '', end: '', ...change })}
      />
      {children}
      <Button
        tone="quiet"
        className={styles.clear}
        data-flush-right
        data-set={isAnySet || undefined}
        onClick={onClear}
      >
        清空筛选
      </Button>
    </div>
  );
}
