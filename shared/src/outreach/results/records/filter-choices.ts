import type { OutreachEmailAccount } from '../../model/mailbox';
import type { OutreachEmailRecordsPage } from '../../model/email-record';
import { EMAIL_RECORD_STATUS_OPTIONS } from '../record/status';
import type { EmailRecordsFilterState } from './filter';

/** One of the menus above the list; the panel of a low window shows the same ones. */
export interface FilterChoice {
  key: 'company' | 'account' | 'status';
  caption: string;
  title: string;
  /** What is chosen, in words. */
  text: string;
  minWidth: number;
  value: string;
  options: readonly { value: string; label: string }[];
  isSet: boolean;
  toFilter: (value: string) => Partial<EmailRecordsFilterState>;
}
const idOf = (value: string) => Number(value) || null;

/** The companies to choose from: as the service names them, else those in view. */
function companiesOf(page: OutreachEmailRecordsPage | undefined) {
  const named = page?.companies?.length ? page.companies : (page?.items ?? []);
  const names = new Map<number, string>();
  for (const { company_basic_id: id, company_name = '' } of named)
    if (!names.has(id)) names.set(id, company_name);
  return [...names].map(([id, label]) => ({ value: String(id), label }));
}

const choice = (
  chosen: string,
  all: string,
  further: readonly { value: string; label: string }[],
  none = all,
) => ({
  value: chosen,
  options: [{ value: '', label: all }, ...further],
  // A link can ask for one that the service has not named yet.
  text: chosen ? (further.find(({ value }) => value === chosen)?.label ?? '已选择') : none,
  isSet: chosen !== '',
});

export function filterChoices(
  filter: EmailRecordsFilterState,
  page: OutreachEmailRecordsPage | undefined,
  mailboxes: readonly OutreachEmailAccount[],
): FilterChoice[] {
  const statuses = EMAIL_RECORD_STATUS_OPTIONS;
  return [
    {
      key: 'company',
      caption: '客户',
      title: '选择客户',
      minWidth: 220,
      ...choice(String(filter.companyBasicId ?? ''), '全部客户', companiesOf(page)),
      toFilter: (value) => ({ companyBasicId: idOf(value) }),
    },
    {
      key: 'account',
      caption: '发信邮箱',
      title: '选择发信邮箱',
      minWidth: 240,
      ...choice(
        String(filter.emailAccountId ?? ''),
        '全部发信邮箱',
        mailboxes.map(({ id, email_address = '' }) => ({ value: String(id), label: email_address })),
        '全部',
      ),
      toFilter: (value) => ({ emailAccountId: idOf(value) }),
    },
    {
      key: 'status',
      caption: '状态',
      title: '选择状态',
      minWidth: 180,
      value: filter.status,
      options: statuses,
      text: statuses.find(({ value }) => value === filter.status)?.label ?? '全部',
      isSet: filter.status !== 'all',
      toFilter: (status) => ({ status }),
    },
  ];
}
