import { useState } from 'react';
import { GeneralTextInput } from '@/design/controls/field';
import styles from './duration-field.module.css';

const MIN_HOURS = 0.5;
const MAX_HOURS = 24;

/** Parses hours and clamps them to the limits; invalid input gives the minimum. */
export function parseDuration(text: string): number {
  return Math.min(MAX_HOURS, Math.max(MIN_HOURS, Number(text) || 0));
}

interface DurationFieldProps {
  hours: number;
  onChange: (hours: number) => void;
  hasError?: boolean;
  readOnly?: boolean;
}

/** Daily working hours. Reports each edit at once, but reformats the text only on blur. */
export function DurationField({ hours, onChange, hasError = false, readOnly = false }: DurationFieldProps) {
  const [typed, setTyped] = useState<string | null>(null);
  return (
    <div className={styles.field} onBlur={() => setTyped(null)}>
      <GeneralTextInput
        value={typed ?? String(Number(hours.toFixed(2)))}
        onChangeText={(text) => {
          const digits = text.replaceAll(/[^\d.]/g, '');
          setTyped(digits);
          onChange(parseDuration(digits));
        }}
        placeholder="8"
        keyboardType="decimal-pad"
        hasError={hasError}
        readOnly={readOnly}
      />
      {readOnly ? null : <span aria-hidden>小时</span>}
    </div>
  );
}
