/*
 * Renders labelled figures in a row, formatting numbers with `formatCount` and leaving strings as
 * they are.
 */
import { formatCount } from '@/platform/format-count';
import styles from './figure-strip.module.css';

export interface Figure {
  /** Required if labels are not unique. */
  key?: string;
  /**
   * Also the React key when `key` is absent, and the tooltip of the label.
   */
  label: string;
  /** Undefined while unknown. */
  value: string | number | undefined;
  /**
   * Left out while the value is undefined, but shown beside 0.
   */
  unit?: string | undefined;
}

/** A row of key figures. */
export const FigureStrip = ({ figures }: { figures: readonly Figure[] }) => (
  <dl className={styles.strip}>
    {figures.map(({ key, label, value, unit }) => (
      <div key={key ?? label}>
        <dt title={label}>{label}</dt>
        <dd>
          {typeof value === 'number' ? formatCount(value) : (value ?? '—')}
          {unit && value !== undefined ? <small>{unit}</small> : null}
        </dd>
      </div>
    ))}
  </dl>
);
