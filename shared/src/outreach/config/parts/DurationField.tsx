import { useState } from 'react';
import { GeneralTextInput } from '@/design/controls/field';
import styles from './duration-field.module.css';

const LEAST = 0.5;
const MOST = 24;

/** The hours that a text means: half an hour where it says nothing, never more than a day. */
export function readDuration(text: string): number {
  const hours = Number(text.replaceAll(/[^\d.]/g, ''));
  return Math.min(MOST, Math.max(LEAST, hours || 0));
}

interface DurationFieldProps {
  hours: number;
  onChange: (hours: number) => void;
  hasError?: boolean;
  readOnly?: boolean;
}

/** How long an assistant works a day. Every edit counts at once; what was typed stays as it is until the field is left. */
export function DurationField({ hours, onChange, hasError = false, readOnly = false }: DurationFieldProps) {
  const [typed, setTyped] = useState<string | null>(null);
  return (
    <div className={styles.field} onBlur={() => setTyped(null)}>
      <GeneralTextInput
        value={typed ?? String(Number(hours.toFixed(2)))}
        onChangeText={(text) => {
          const digits = text.replaceAll(/[^\d.]/g, '');
          setTyped(digits);
          onChange(readDuration(digits));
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
