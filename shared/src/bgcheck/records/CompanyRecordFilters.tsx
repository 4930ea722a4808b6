import { Funnel } from 'lucide-react';
import { useState } from 'react';
import { Button } from '@/design/controls/button';
import { ControlGroup } from '@/design/controls/group';
import { GeneralPopover } from '@/design/controls/popover';
import {
  countActiveFilters,
  EMPTY_COMPANY_RECORD_FILTER,
  SOURCE_OPTIONS,
  STATUS_OPTIONS,
  type CompanyRecordFilter,
} from './filter';
import styles from './filters.module.css';

interface CompanyRecordFiltersProps {
  /** The applied filter. */
  value: CompanyRecordFilter;
  onChange: (value: CompanyRecordFilter) => unknown;
}

/** The filter button of the records. Choices take effect when the user presses "应用". */
export function CompanyRecordFilters({ value, onChange }: CompanyRecordFiltersProps) {
  const [isOpen, setOpen] = useState(false);
  const count = countActiveFilters(value);
  return (
    <GeneralPopover
      visible={isOpen}
      onOpenChange={setOpen}
      placement="bottom-end"
      offset={6}
      contentStyle={{ width: 'clamp(260px, calc(100vw - 24px), 328px)' }}
      content={
        <FilterForm
          // Resets the draft when the applied filter changes.
          key={`${value.source} ${value.status}`}
          value={value}
          onApply={(chosen) => {
            onChange(chosen);
            setOpen(false);
          }}
        />
      }
    >
      <Button
        Icon={Funnel}
        aria-label={count ? `筛选，已启用 ${count} 项` : '筛选'}
        aria-haspopup="dialog"
        aria-expanded={isOpen}
        onClick={() => setOpen(!isOpen)}
      >
        筛选
        {count ? <i className={styles.dot} /> : null}
      </Button>
    </GeneralPopover>
  );
}

function FilterForm({
  value,
  onApply,
}: {
  value: CompanyRecordFilter;
  onApply: (chosen: CompanyRecordFilter) => void;
}) {
  const [draft, setDraft] = useState(value);
  const resetDraft = () => setDraft(EMPTY_COMPANY_RECORD_FILTER);
  return (
    <div role="dialog" aria-label="筛选背调记录" className={styles.panel}>
      <div className={styles.title}>
        <strong>筛选</strong>
        {countActiveFilters(value) ? (
          <button type="button" aria-label="清空背调记录筛选" onClick={resetDraft}>
            清空
          </button>
        ) : null}
      </div>
      <Chips
        label="来源"
        options={SOURCE_OPTIONS}
        chosen={draft.source}
        onChoose={(source) => setDraft({ ...draft, source })}
      />
      <Chips
        label="状态"
        options={STATUS_OPTIONS}
        chosen={draft.status}
        onChoose={(status) => setDraft({ ...draft, status })}
      />
      <div className={styles.buttons}>
        <Button onClick={resetDraft}>重置</Button>
        <Button tone="primary" onClick={() => onApply(draft)}>
          应用
        </Button>
      </div>
    </div>
  );
}

interface ChipsProps<Value extends string> {
  label: string;
  options: readonly { value: Value; label: string }[];
  chosen: Value;
  onChoose: (value: Value) => void;
}
const Chips = <Value extends string>({ label, options, chosen, onChoose }: ChipsProps<Value>) => (
  <>
    <span className={styles.section}>{label}</span>
    <ControlGroup role="radiogroup" label={label} className={styles.chips}>
      {options.map((option) => (
        <button
          key={option.value}
          type="button"
          role="radio"
          aria-checked={option.value === chosen}
          onClick={() => onChoose(option.value)}
        >
          {option.label}
        </button>
      ))}
    </ControlGroup>
  </>
);
