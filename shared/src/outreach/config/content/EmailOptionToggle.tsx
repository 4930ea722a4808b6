import { Info, type LucideIcon } from 'lucide-react';
import { useState } from 'react';
import { GeneralPressable } from '@/design/controls/pressable';
import { Tooltip } from '@/design/controls/tooltip';
import styles from './content.module.css';

interface EmailOptionToggleProps {
  label: string;
  description: string;
  /** Further explanation, shown on hover or by a click on the info icon. */
  tooltip?: string;
  Icon: LucideIcon;
  value: boolean;
  readOnly: boolean;
  onToggle: () => void;
}

/** A card-sized switch for an option of the whole sequence. */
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
        className={styles.clickArea}
        onClick={onToggle}
      />
      <Icon size={20} aria-hidden />
      <span className={styles.optionText}>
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
