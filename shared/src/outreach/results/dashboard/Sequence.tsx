import { ContentCard, DataTable, type TableColumn } from '@/design/screen';
import type {
  OutreachDashboardDrill,
  OutreachDashboardSequenceRow,
  OutreachDashboardV2Data,
} from '../../model/dashboard';
import { CountButton } from './CountButton';
import styles from './dashboard.module.css';
import { formatPercent } from './format';
import { buildPeriodDrill } from './query';
import { clamp } from './scale';

type OpenMails = (mails: Pick<OutreachDashboardDrill, 'sequence_no' | 'status'>) => void;

/** As in the style sheet. */
const METER_WIDTH = 64;
/** At least 2 pixels, so that the bar is always visible. */
const barWidth = (ratio: number): number => Math.max(2, Math.round(METER_WIDTH * clamp(ratio, 0, 1)));

interface SequenceMeterProps {
  kind: 'opened' | 'replied' | 'bounced';
  count: number;
  ratio: number;
  label: string;
  onPress: () => void;
}
const SequenceMeter = ({ kind, count, ratio, label, onPress }: SequenceMeterProps) => (
  <button type="button" className={styles.meter} data-kind={kind} aria-label={label} onClick={onPress}>
    <i>
      <i style={{ width: barWidth(ratio) }} />
    </i>
    {count} ({formatPercent(ratio, 0)})
  </button>
);

const METERS = [
  { title: '打开', kind: 'opened', rate: 'open_rate', leadsTo: '查看已打开的记录' },
  { title: '回复', kind: 'replied', rate: 'reply_rate', leadsTo: '查看已回复的记录' },
  { title: '退信', kind: 'bounced', rate: 'bounce_rate', leadsTo: '查看退信记录' },
] as const;

const buildColumns = (openMails: OpenMails): TableColumn<OutreachDashboardSequenceRow>[] => [
  {
    title: '序列',
    width: 60,
    cell: ({ sequence_no }) => (
      <button
        type="button"
        className={styles.name}
        aria-label={`第 ${sequence_no} 封的全部发信记录`}
        onClick={() => openMails({ sequence_no })}
      >
        第 {sequence_no} 封
      </button>
    ),
  },
  {
    title: '发送',
    width: 44,
    isRight: true,
    cell: ({ sequence_no, sent }) => (
      <CountButton
        count={sent}
        label={`第 ${sequence_no} 封发出了 ${sent} 封，查看全部记录`}
        onPress={() => openMails({ sequence_no })}
      />
    ),
  },
  ...METERS.map(({ title, kind, rate, leadsTo }): TableColumn<OutreachDashboardSequenceRow> => ({
    title,
    width: 88,
    grows: true,
    cell: (row) => (
      <SequenceMeter
        kind={kind}
        count={row[kind]}
        ratio={row[rate]}
        label={`第 ${row.sequence_no} 封${title} ${row[kind]} 封，${leadsTo}`}
        onPress={() => openMails({ sequence_no: row.sequence_no, status: kind })}
      />
    ),
  })),
  {
    title: '建议',
    width: 120,
    grows: true,
    cell: ({ suggestion }) => (
      <span className={styles.advice} title={suggestion}>
        {suggestion}
      </span>
    ),
  },
];

interface SequenceProps {
  data: OutreachDashboardV2Data;
  onDrill: (drill: OutreachDashboardDrill) => void;
}

/** Results by position in the mail sequence. */
export function Sequence({ data, onDrill }: SequenceProps) {
  const { rows = [], footnote } = data.sequence ?? {};
  const openMails: OpenMails = (mails) => onDrill(buildPeriodDrill(data.period, mails));
  return (
    <ContentCard
      title="开发信序列效果"
      actions={
        <button type="button" className={styles.link} onClick={() => openMails({})}>
          查看发信记录 →
        </button>
      }
      holdsRows
    >
      {rows.length ? (
        <DataTable
          label="开发信序列效果"
          rows={rows}
          keyOf={(row) => row.sequence_no}
          columns={buildColumns(openMails)}
        />
      ) : (
        <p className={styles.none}>这个周期还没有发出开发信。</p>
      )}
      {footnote ? <p className={styles.none}>{footnote}</p> : null}
    </ContentCard>
  );
}
