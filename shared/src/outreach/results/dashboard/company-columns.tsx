import type { TableColumn } from '@/design/screen';
import type { OutreachDashboardCompanyRow } from '../../model/dashboard';
import { CountButton } from './CountButton';
import styles from './dashboard.module.css';

const COUNTS = [
  { title: '发信', name: 'sent', done: '发出', leadsTo: '查看该客户全部发信记录', status: undefined },
  { title: '打开', name: 'opened', done: '打开', leadsTo: '查看该客户已打开的记录', status: 'opened' },
  { title: '回复', name: 'replied', done: '回复', leadsTo: '查看该客户已回复的记录', status: 'replied' },
] as const;

/** `openMails` opens the mails to a company, optionally filtered by status. */
export const companyColumns = (
  openMails: (company: OutreachDashboardCompanyRow, status?: string) => void,
  openCompany: (company: OutreachDashboardCompanyRow) => void,
): TableColumn<OutreachDashboardCompanyRow>[] => [
  {
    title: '客户',
    width: 140,
    grows: 1.4,
    cell: (company) => (
      <span className={styles.company}>
        <span title={company.company_name}>{company.company_name}</span>
        {company.bounced > 0 && company.status !== 'bounced' ? (
          <button
            type="button"
            aria-label={`${company.company_name} 含 ${company.bounced} 封退信，查看退信记录`}
            onClick={() => openMails(company, 'bounced')}
          >
            含 {company.bounced} 封退信
          </button>
        ) : null}
      </span>
    ),
  },
  { title: '国家', width: 56, grows: 0.75, cell: ({ country_name }) => country_name || '—' },
  { title: '行业', width: 110, grows: 1.1, cell: ({ industry }) => industry || '—' },
  ...COUNTS.map(({ title, name, done, leadsTo, status }): TableColumn<OutreachDashboardCompanyRow> => ({
    title,
    width: 40,
    isRight: true,
    cell: (company) => (
      <CountButton
        count={company[name]}
        label={`${company.company_name} ${done} ${company[name]} 封，${leadsTo}`}
        onPress={() => openMails(company, status)}
      />
    ),
  })),
  { title: '最近触达', width: 80, cell: ({ last_touched_on }) => last_touched_on || '—' },
  {
    title: '状态',
    width: 72,
    cell: (company) => (
      <button
        type="button"
        className={styles.status}
        data-status={company.status}
        aria-label={`${company.company_name} 当前状态 ${company.status_label}，查看该状态的记录`}
        onClick={() => openMails(company, company.status)}
      >
        {company.status_label}
      </button>
    ),
  },
  {
    title: '操作',
    width: 124,
    cell: (company) => (
      <span className={styles.actions}>
        <button type="button" className={styles.link} onClick={() => openCompany(company)}>
          查看客户
        </button>
        <button type="button" className={styles.link} onClick={() => openMails(company)}>
          发信记录
        </button>
      </span>
    ),
  },
];
