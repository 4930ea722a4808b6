import { Info, type LucideIcon } from 'lucide-react';
import { useState } from 'react';
import { GeneralPressable } from '@/design/controls/pressable';
import { Tooltip } from '@/design/controls/tooltip';
import styles from './content.module.css';

interface EmailOptionToggleProps {
  label: string;
  description: string;
  /** More about it, for the pointer; a press on the mark shows it in the card. */
  tooltip?: string;
  Icon: LucideIcon;
  value: boolean;
  readOnly: boolean;
  onToggle: () => void;
}

/** A switch for all mails of the sequence, as large as what it changes. */
export function EmailOptionToggle(props: EmailOptionToggleProps) {
  const { label, description, tooltip, Icon, value, readOnly, onToggle } = props;
  const [isExplained, setExplained] = useState(false);
  return (
    <div className={styles.option} data-on={value || undefined}>
      <button
        type="button"
        role="switch"
        aria-checked={value}
        aria-label={label}
        disabled={readOnly}
        className={styles.wholeOption}
        onClick={onToggle}
      />
      <Icon size={20} aria-hidden />
      <span className={styles.optionWords}>
        <strong>
          {label}
          {tooltip ? (
            <Tooltip content={tooltip} delay={200} maxWidth={280}>
              <GeneralPressable
                className={styles.explain}
                accessibilityLabel={`${label}说明`}
                onPress={() => setExplained(!isExplained)}
              >
                <Info size={14} aria-hidden />
              </GeneralPressable>
            </Tooltip>
          ) : null}
        </strong>
        <span>{description}</span>
        {isExplained ? <small>{tooltip}</small> : null}
      </span>
      <i className={styles.track} aria-hidden />
    </div>
  );
}
