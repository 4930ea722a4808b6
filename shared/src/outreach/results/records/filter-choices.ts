import type { OutreachEmailAccount } from '../../model/mailbox';
import type { OutreachEmailRecordsPage } from '../../model/email-record';
import { EMAIL_RECORD_STATUS_OPTIONS } from '../record/status';
import type { EmailRecordsFilterState } from './filter';

/** A filter menu; used in the filter bar and in `CompactFilters`. */
export interface FilterChoice {
  key: 'company' | 'account' | 'status';
  /** The name of the filter. */
  caption: string;
  /** Heading of the list of options. */
  listTitle: string;
  /** Describes the selected option; may be shorter than its label. */
  text: string;
  /** Of the list of options. */
  minWidth: number;
  value: string;
  options: readonly { value: string; label: string }[];
  isSet: boolean;
  toFilter: (value: string) => Partial<EmailRecordsFilterState>;
}
const parseId = (value: string) => Number(value) || null;

/** The companies offered by the service, else those of the current page. */
function listCompanies(page: OutreachEmailRecordsPage | undefined) {
  const named = page?.companies.length ? page.companies : (page?.items ?? []);
  const names = new Map<number, string>();
  for (const { company_basic_id: id, company_name = '' } of named)
    if (!names.has(id)) names.set(id, company_name);
  return [...names].map(([id, label]) => ({ value: String(id), label }));
}

const buildChoice = (
  selectedValue: string,
  allLabel: string,
  individualOptions: readonly { value: string; label: string }[],
  textWithoutFilter = allLabel,
) => ({
  value: selectedValue,
  options: [{ value: '', label: allLabel }, ...individualOptions],
  // The selected option can be missing: not loaded yet, or a company whose mails another filter excludes.
  text: selectedValue
    ? (individualOptions.find(({ value }) => value === selectedValue)?.label ?? '已选择')
    : textWithoutFilter,
  isSet: selectedValue !== '',
});

export function buildFilterChoices(
  filter: EmailRecordsFilterState,
  page: OutreachEmailRecordsPage | undefined,
  mailboxes: readonly OutreachEmailAccount[],
): FilterChoice[] {
  const statuses = EMAIL_RECORD_STATUS_OPTIONS;
  return [
    {
      key: 'company',
      caption: '客户',
      listTitle: '选择客户',
      minWidth: 220,
      ...buildChoice(String(filter.companyBasicId ?? ''), '全部客户', listCompanies(page)),
      toFilter: (value) => ({ companyBasicId: parseId(value) }),
    },
    {
      key: 'account',
      caption: '发信邮箱',
      listTitle: '选择发信邮箱',
      minWidth: 240,
      ...buildChoice(
        String(filter.emailAccountId ?? ''),
        '全部发信邮箱',
        mailboxes.map(({ id, email_address = '' }) => ({ value: String(id), label: email_address })),
        '全部',
      ),
      toFilter: (value) => ({ emailAccountId: parseId(value) }),
    },
    {
      key: 'status',
      caption: '状态',
      listTitle: '选择状态',
      minWidth: 180,
      value: filter.status,
      options: statuses,
      text: statuses.find(({ value }) => value === filter.status)?.label ?? '全部',
      isSet: filter.status !== 'all',
      toFilter: (status) => ({ status }),
    },
  ];
}
