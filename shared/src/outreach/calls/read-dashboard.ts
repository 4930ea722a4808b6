import { listOf, number, record, recordWithoutNulls, text, withDefaults } from '@/core/http/read-record';
import { numberOrZero, textOrEmpty } from '@/platform/read-value';
import type {
  OutreachDashboardAction,
  OutreachDashboardCompanyRow,
  OutreachDashboardDrill,
  OutreachDashboardKpi,
  OutreachDashboardSequenceRow,
  OutreachDashboardTiming,
  OutreachDashboardTrend,
  OutreachDashboardV2Data,
} from '../model/dashboard';

// `text` and `number` drop invalid values, `textOrEmpty` and `numberOrZero` replace them by '' and 0.

type Data = OutreachDashboardV2Data;
type Part<Name extends keyof Data> = NonNullable<Data[Name]>;

const drillDownFilter = recordWithoutNulls<OutreachDashboardDrill>({
  tab: text,
  status: text,
  period: text,
  start: text,
  end: text,
  sequence_no: number,
  company_basic_id: number,
  company_status: text,
  pool_status: text,
  advice_states: text,
});
/** Invalid entries become 0 instead of being dropped, since all lists of a trend share the same indexes. */
const counts = listOf(numberOrZero);

const kpis = listOf(
  recordWithoutNulls<OutreachDashboardKpi>(
    {
      key: text,
      label: text,
      value: number,
      previous: number,
      delta_kind: text,
      unit: text,
      subtitle: text,
      drill: drillDownFilter,
    },
    { required: ['key', 'value'] },
  ),
);

/** Parses the dashboard; null if it has no list of KPIs. */
export const readDashboard = recordWithoutNulls<Data>(
  {
    kpis,
    subtitle: text,
    period: recordWithoutNulls<Part<'period'>>({ kind: text, selector_label: text, start: text, end: text }),
    export: recordWithoutNulls<Part<'export'>>({
      email_count: number,
      company_count: number,
      period_label: text,
      note: text,
    }),
    recent_connections: recordWithoutNulls<Part<'recent_connections'>>({ text }),
    actions: listOf(
      recordWithoutNulls<OutreachDashboardAction>(
        {
          key: text,
          label: text,
          count: numberOrZero,
          unit: text,
          preview: text,
          cta: text,
          drill: drillDownFilter,
        },
        { required: ['key', 'count'] },
      ),
    ),
    trend: recordWithoutNulls<OutreachDashboardTrend>(
      {
        grain: text,
        labels: listOf(textOrEmpty),
        sent: counts,
        open_rate: counts,
        reply_rate: counts,
        footnote: text,
      },
      { required: ['labels', 'sent', 'open_rate', 'reply_rate'] },
    ),
    sequence: recordWithoutNulls<Part<'sequence'>>({
      rows: listOf(
        recordWithoutNulls<OutreachDashboardSequenceRow>(
          {
            sequence_no: number,
            sent: numberOrZero,
            opened: numberOrZero,
            replied: numberOrZero,
            bounced: numberOrZero,
            open_rate: numberOrZero,
            reply_rate: numberOrZero,
            bounce_rate: numberOrZero,
            suggestion: text,
          },
          {
            required: [
              'sequence_no',
              'sent',
              'opened',
              'replied',
              'bounced',
              'open_rate',
              'reply_rate',
              'bounce_rate',
            ],
          },
        ),
      ),
      footnote: text,
    }),
    companies: recordWithoutNulls<Part<'companies'>>({
      items: listOf(
        withDefaults(
          recordWithoutNulls<OutreachDashboardCompanyRow>(
            {
              company_basic_id: number,
              agent_id: number,
              company_name: textOrEmpty,
              country_name: text,
              industry: text,
              sent: numberOrZero,
              opened: numberOrZero,
              replied: numberOrZero,
              bounced: numberOrZero,
              last_touched_on: text,
              status: text,
              status_label: text,
            },
            { required: ['company_basic_id', 'sent', 'opened', 'replied', 'bounced'] },
          ),
          { status_label: '—' },
        ),
      ),
      total: numberOrZero,
      countries: listOf(
        record<{ code: string; name: string }>({ code: text, name: text }, { required: ['code', 'name'] }),
      ),
    }),
    timing: record<OutreachDashboardTiming>(
      {
        open_median_days: number,
        reply_median_days: number,
        open_delta_days: number,
        reply_delta_days: number,
        buckets: listOf(
          withDefaults(
            record<OutreachDashboardTiming['buckets'][number]>(
              { label: text, open: numberOrZero, reply: numberOrZero },
              { required: ['label'] },
            ),
            { open: 0, reply: 0 },
          ),
        ),
        footnote: text,
      },
      { required: ['buckets'] },
    ),
    agents: listOf(
      recordWithoutNulls<Part<'agents'>[number]>(
        { agent_id: number, agent_name: text },
        { required: ['agent_id'] },
      ),
    ),
  },
  { required: ['kpis'] },
);
