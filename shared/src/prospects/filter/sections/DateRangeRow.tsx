import { GeneralDateField } from '@/design/controls/date';
import styles from './sections.module.css';

interface DateRangeRowProps {
  /** Days in the form "2026-03-07"; empty for no limit. */
  from: string;
  to: string;
  onChangeFrom: (day: string) => void;
  onChangeTo: (day: string) => void;
}

/** A range of days, both included. Each end limits the other. */
export const DateRangeRow = ({ from, to, onChangeFrom, onChangeTo }: DateRangeRowProps) => (
  <div className={styles.range}>
    <GeneralDateField value={from} onChange={onChangeFrom} placeholder="开始日期" max={to || undefined} />
    <span aria-hidden>—</span>
    <GeneralDateField value={to} onChange={onChangeTo} placeholder="结束日期" min={from || undefined} />
  </div>
);
