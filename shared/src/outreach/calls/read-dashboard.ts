import { listOf, number, record, text, withoutNulls, type Reader } from '@/core/http/read-record';
import type { OutreachDashboardV2Data, OutreachDrill, OutreachKpi } from '../model/dashboard';

type Data = OutreachDashboardV2Data;
type Part<Name extends keyof Data> = NonNullable<Data[Name]>;

const count: Reader<number> = (value) => number(value) ?? 0;
const drill = withoutNulls(
  record<OutreachDrill>({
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
  }),
);
/** The days of a trend stand at the same place in each of its lists: none may close up. */
const counts = listOf(count);

const kpis = listOf(
  withoutNulls(
    record<OutreachKpi>(
      {
        key: text,
        label: text,
        value: number,
        previous: number,
        delta_kind: text,
        unit: text,
        subtitle: text,
        drill,
      },
      'key',
      // Nobody knows it: 0 would be a lie.
      'value',
    ),
  ),
);
const parts = withoutNulls(
  record<Omit<Data, 'kpis' | 'period' | 'export' | 'recent_connections' | 'subtitle'>>({
    actions: listOf(
      withoutNulls(
        record<Part<'actions'>[number]>(
          { key: text, label: text, count, unit: text, preview: text, cta: text, drill },
          'key',
          'count',
        ),
      ),
    ),
    trend: withoutNulls(
      record<Part<'trend'>>({
        grain: text,
        labels: listOf((value) => text(value) ?? ''),
        sent: counts,
        open_rate: counts,
        reply_rate: counts,
        footnote: text,
      }),
    ),
    sequence: withoutNulls(
      record<Part<'sequence'>>({
        rows: listOf(
          withoutNulls(
            record<Part<'sequence'>['rows'][number]>(
              {
                sequence_no: number,
                sent: count,
                opened: count,
                replied: count,
                bounced: count,
                open_rate: count,
                reply_rate: count,
                bounce_rate: count,
                suggestion: text,
              },
              'sequence_no',
              ...([
                'sent',
                'opened',
                'replied',
                'bounced',
                'open_rate',
                'reply_rate',
                'bounce_rate',
              ] as const),
            ),
          ),
        ),
        footnote: text,
      }),
    ),
    companies: withoutNulls(
      record<Part<'companies'>>({
        items: listOf(
          withoutNulls(
            record<Part<'companies'>['items'][number]>(
              {
                company_basic_id: number,
                agent_id: number,
                company_name: (value) => text(value) ?? '',
                country_name: text,
                industry: text,
                sent: count,
                opened: count,
                replied: count,
                bounced: count,
                last_touched_on: text,
                status: text,
                status_label: text,
              },
              'company_basic_id',
              ...(['sent', 'opened', 'replied', 'bounced'] as const),
            ),
          ),
        ),
        total: count,
        countries: listOf(record<{ code: string; name: string }>({ code: text, name: text }, 'code', 'name')),
      }),
    ),
    timing: record<Part<'timing'>>({
      open_median_days: number,
      reply_median_days: number,
      open_delta_days: number,
      reply_delta_days: number,
      buckets: listOf(
        record<Part<'timing'>['buckets'][number]>({ label: text, open: count, reply: count }, 'label'),
      ),
      footnote: text,
    }),
    agents: listOf(
      withoutNulls(record<Part<'agents'>[number]>({ agent_id: number, agent_name: text }, 'agent_id')),
    ),
  }),
);

/** The figures of the dashboard; nothing where no list of them is. */
export function readDashboard(data: Data): Data | undefined {
  const found = kpis(data.kpis);
  return found ? { ...data, ...parts(data), kpis: found } : undefined;
}
