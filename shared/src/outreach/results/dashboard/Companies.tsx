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

interface CompaniesProps {
  data: OutreachDashboardV2Data;
  dashboard: DashboardState;
  isStacked: boolean;
  onDrill: (drill: OutreachDashboardDrill) => void;
  onOpen: (company: OutreachDashboardCompanyRow) => void;
}

/** A filterable table of the results for each company. */
export function Companies({ data, dashboard, isStacked, onDrill, onOpen }: CompaniesProps) {
  const { isLoading, hasFailed } = dashboard;
  const { items = [], total = 0, countries = [] } = data.companies ?? {};
  const openMails = ({ company_basic_id }: OutreachDashboardCompanyRow, status?: string) =>
    onDrill(buildPeriodDrill(data.period, { company_basic_id, status }));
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
      <CompanyFilters dashboard={dashboard} countries={countries} isStacked={isStacked} />
      {/* The dashboard shows the reason at its top, which may be out of view. */}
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
      <Pager dashboard={dashboard} total={total} />
    </ContentCard>
  );
}

/** Falls back to the first option for unknown values. */
const findLabel = (options: readonly { value: string; label: string }[], value: string) =>
  (options.find((option) => option.value === value) ?? options[0])?.label ?? '';

interface CompanyFiltersProps extends Pick<CompaniesProps, 'dashboard' | 'isStacked'> {
  countries: readonly { code: string; name: string }[];
}

function CompanyFilters({ dashboard, countries, isStacked }: CompanyFiltersProps) {
  const { filter, changeFilter, searchText } = dashboard;
  const { country, companyStatus, sort } = filter;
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
  const isAnySet = searchText.trim() !== '' || menus.some(({ isSet }) => isSet);
  return (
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
      {isAnySet ? (
        <Button tone="quiet" onClick={dashboard.clear}>
          清空筛选
        </Button>
      ) : null}
    </div>
  );
}

function Pager({ dashboard, total }: { dashboard: DashboardState; total: number }) {
  const { filter, changeFilter, isLoading, hasFailed } = dashboard;
  const page = filter.companyPage;
  return (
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
  );
}
