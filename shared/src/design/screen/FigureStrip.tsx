import { grouped } from '@/platform/grouped';
import styles from './figure-strip.module.css';

export interface Figure {
  /** Needed where two figures may have the same label. */
  key?: string;
  label: string;
  /** Absent while it is not known. */
  value: string | number | undefined;
  unit?: string | undefined;
}

/** A few numbers in a row. */
export const FigureStrip = ({ figures }: { figures: readonly Figure[] }) => (
  <dl className={styles.strip}>
    {figures.map(({ key, label, value, unit }) => (
      <div key={key ?? label}>
        <dt title={label}>{label}</dt>
        <dd>
          {typeof value === 'number' ? grouped(value) : (value ?? '—')}
          {unit && value !== undefined ? <small>{unit}</small> : null}
        </dd>
      </div>
    ))}
  </dl>
);
