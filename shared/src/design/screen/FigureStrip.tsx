import styles from './figure-strip.module.css';

export interface Figure {
  label: string;
  /** Absent while it is not known. */
  value: string | number | undefined;
  unit?: string | undefined;
}

/** A few numbers in a row. */
export const FigureStrip = ({ figures }: { figures: readonly Figure[] }) => (
  <dl className={styles.strip}>
    {figures.map(({ label, value, unit }) => (
      <div key={label}>
        <dt title={label}>{label}</dt>
        <dd>
          {value ?? '—'}
          {unit && value !== undefined ? <small>{unit}</small> : null}
        </dd>
      </div>
    ))}
  </dl>
);
