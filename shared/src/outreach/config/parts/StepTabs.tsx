import { Plus, X } from 'lucide-react';
import { ControlGroup } from '@/design/controls/group';
import { FolderTabCurveShell } from '@/design/controls/scroll';
import { classes } from '@/design/controls/style';
import { emailStepTabLabel } from './step-labels';
import styles from './steps.module.css';

export interface StepTabsProps {
  count: number;
  active: number;
  onSelect: (index: number) => void;
  /** Without these callbacks mails cannot be removed or added. */
  onRemove?: ((index: number) => void) | undefined;
  onAdd?: (() => void) | undefined;
}

/** Tabs for the mails of a sequence; use inside `StepPanel`. */
export const StepTabs = ({ count, active, onSelect, onRemove, onAdd }: StepTabsProps) => (
  <ControlGroup role="tablist" label="邮件" className={styles.tabs}>
    {Array.from({ length: count }, (_, index) => {
      const isActive = index === active;
      const isRequired = index === 0;
      const label = emailStepTabLabel(index);
      const tab = (
        <div className={styles.tabContent}>
          <button type="button" role="tab" aria-selected={isActive} onClick={() => onSelect(index)}>
            {isRequired ? <i aria-hidden>*</i> : null}
            <span>{label}</span>
          </button>
          {onRemove && !isRequired ? (
            <button
              type="button"
              className={styles.remove}
              aria-label={`删除${label}`}
              // Ignores the second click of a double click: it would hit the next mail, which has moved up.
              onClick={({ detail }) => (detail > 1 ? undefined : onRemove(index))}
            >
              <X size={14} aria-hidden />
            </button>
          ) : null}
        </div>
      );
      return (
        <div key={label} role="presentation" className={classes(styles.tab, isActive && styles.active)}>
          {isActive ? <FolderTabCurveShell tabColor="var(--step-panel)">{tab}</FolderTabCurveShell> : tab}
        </div>
      );
    })}
    {onAdd ? (
      <button
        type="button"
        className={styles.add}
        aria-label="添加邮件步骤"
        title="添加邮件步骤"
        onClick={onAdd}
      >
        <Plus size={18} aria-hidden />
      </button>
    ) : null}
  </ControlGroup>
);
