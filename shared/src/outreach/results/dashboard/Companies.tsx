import { Button } from '@/design/controls/button';
import { GeneralSearchInput } from '@/design/controls/field';
import { LoadFailure, Spinner } from '@/design/controls/loading';
import { GeneralSelect } from '@/design/controls/select';
import { ContentCard, DataTable } from '@/design/screen';
import type {
  OutreachDashboardCompanyRow,
  OutreachDashboardDrill,
  OutreachDashboardV2Data,
} from '../../model/dashboard';
import { companyColumns } from './company-columns';
import styles from './dashboard.module.css';
import { buildPeriodDrill, companyPages, companyRange, SORT_OPTIONS, STATUS_OPTIONS } from './query';
import type { DashboardState } from './use-dashboard';

/** Falls back to the first option for unknown values. */
const findLabel = (options: readonly { value: string; label: string }[], value: string) =>
  (options.find((option) => option.value === value) ?? options[0])?.label ?? '';

interface CompaniesProps {
  data: OutreachDashboardV2Data;
  dashboard: DashboardState;
  isStacked: boolean;
  onDrill: (drill: OutreachDashboardDrill) => void;
  onOpen: (company: OutreachDashboardCompanyRow) => void;
}

/** A filterable table of the results for each company. */
export function Companies({ data, dashboard, isStacked, onDrill, onOpen }: CompaniesProps) {
  const { filter, changeFilter, isLoading, hasFailed, searchText } = dashboard;
  const { items = [], total = 0, countries = [] } = data.companies ?? {};
  const { country, companyStatus, sort, companyPage: page } = filter;
  const hasActiveFilter =
    searchText.trim() !== '' || country !== '' || companyStatus !== '' || sort !== 'recent';
  const openMails = ({ company_basic_id }: OutreachDashboardCompanyRow, status?: string) =>
    onDrill(buildPeriodDrill(data.period, { company_basic_id, status }));
  const menus = [
    {
      caption: '国家',
      value: country,
      text: countries.find(({ code }) => code === country)?.name ?? (country || '全部'),
      options: [
        { value: '', label: '全部国家' },
        ...countries.map(({ code, name }) => ({ value: code, label: name })),
      ],
      isSet: country !== '',
      onChange: (value: string) => changeFilter({ country: value }),
    },
    {
      caption: '状态',
      value: companyStatus,
      text: findLabel(STATUS_OPTIONS, companyStatus),
      options: STATUS_OPTIONS,
      isSet: companyStatus !== '',
      onChange: (value: string) => changeFilter({ companyStatus: value }),
    },
    {
      caption: '排序',
      value: sort,
      text: findLabel(SORT_OPTIONS, sort),
      options: SORT_OPTIONS,
      isSet: sort !== 'recent',
      onChange: (value: string) => changeFilter({ sort: value }),
    },
  ];
  return (
    <ContentCard
      title="客户表现"
      actions={
        <span className={styles.total}>
          {isLoading ? <Spinner size={14} /> : null}共 {total} 家
        </span>
      }
      holdsRows
    >
      <div className={styles.filters} data-stacked={isStacked || undefined}>
        <GeneralSearchInput
          value={searchText}
          onChangeText={dashboard.setSearchText}
          onSubmitEditing={dashboard.search}
          placeholder="搜索客户 / 行业 / 联系人"
          accessibilityLabel="搜索客户表现"
        />
        {menus.map((menu) => (
          <div key={menu.caption} className={styles.menu}>
            <GeneralSelect {...menu} listLabel={`${menu.caption}：${menu.text}`} />
          </div>
        ))}
        {hasActiveFilter ? (
          <Button tone="quiet" onClick={dashboard.clear}>
            清空筛选
          </Button>
        ) : null}
      </div>
      {/* The reason is shown above the figures, which may be out of view. */}
      {hasFailed ? (
        <LoadFailure
          className={styles.outdatedNotice}
          text="未能更新，显示的是上次的内容"
          onRetry={dashboard.retry}
        />
      ) : null}
      {isLoading ? (
        <p className={styles.waiting} role="status">
          <Spinner size={14} />
          加载中…
        </p>
      ) : null}
      <div className={styles.companies} data-waits={isLoading || undefined} inert={isLoading}>
        {items.length ? (
          <DataTable
            label="客户表现"
            rows={items}
            keyOf={(company) => company.company_basic_id}
            columns={companyColumns(openMails, onOpen)}
          />
        ) : (
          <p className={styles.none}>这个筛选下没有客户。</p>
        )}
      </div>
      <nav className={styles.pager} aria-label="客户分页">
        <span aria-live="polite">{hasFailed ? '未能更新' : companyRange(page, total)}</span>
        <Button
          size="small"
          disabled={isLoading || page <= 1}
          onClick={() => changeFilter({ companyPage: page - 1 })}
        >
          上一页
        </Button>
        <Button
          size="small"
          disabled={isLoading || page >= companyPages(total)}
          onClick={() => changeFilter({ companyPage: page + 1 })}
        >
          下一页
        </Button>
      </nav>
    </ContentCard>
  );
}
