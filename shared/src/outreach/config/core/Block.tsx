import { Sparkles } from 'lucide-react';
import type { ReactNode } from 'react';
import { Button } from '@/design/controls/button';
import { Spinner } from '@/design/controls/loading';
import styles from './core.module.css';

interface BlockProps {
  /** The field's path, by which a refused save finds it. */
  field?: string;
  label: string;
  required?: boolean;
  tag?: string;
  note?: string;
  /** Writes the field for the user; missing for who may only look. */
  writer?: { label: string; busyLabel: string; isBusy: boolean; onPress: () => unknown } | null;
  error?: string | false;
  hint?: string;
  children: ReactNode;
}

/** A part of the core fields: its name, what can be written by the assistant, and what is said below. */
export const Block = ({ field, label, required, tag, note, writer, error, hint, children }: BlockProps) => (
  <section className={styles.block} data-field={field} aria-label={label}>
    <header className={styles.head}>
      <h3>
        {label}
        {required ? <b aria-hidden> *</b> : null}
      </h3>
      {tag ? <em data-required={tag === '必填' || undefined}>{tag}</em> : null}
      {note ? <span className={styles.note}>{note}</span> : null}
      {writer ? (
        <Button
          tone="quiet"
          size="small"
          className={styles.writer}
          disabled={writer.isBusy}
          onClick={() => void writer.onPress()}
        >
          {writer.isBusy ? <Spinner size={14} /> : <Sparkles size={14} aria-hidden />}
          {writer.isBusy ? writer.busyLabel : writer.label}
        </Button>
      ) : null}
    </header>
    {children}
    {error ? (
      <p className={styles.error} role="alert">
        {error}
      </p>
    ) : hint ? (
      <p className={styles.hint}>{hint}</p>
    ) : null}
  </section>
);
