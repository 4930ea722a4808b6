import { ChevronLeft, ChevronRight, Funnel } from 'lucide-react';
import { useState } from 'react';
import { Button } from '@/design/controls/button';
import { GeneralPopover } from '@/design/controls/popover';
import { ChoiceList } from '../../parts/ChoiceList';
import { EMAIL_RECORD_PERIOD_OPTIONS, type PeriodValue } from '../../parts/period';
import { PeriodChoice } from '../../parts/PeriodChoice';
import styles from './compact-filters.module.css';
import type { EmailRecordsFilterState } from './filter';
import type { FilterChoice } from './filter-choices';

export interface FiltersProps {
  choices: readonly FilterChoice[];
  period: { value: PeriodValue; label: string; busy: boolean };
  /** Also true for filters without a menu: assistants, search text and sequence number. */
  isAnySet: boolean;
  onFilterChange: (change: Partial<EmailRecordsFilterState>) => void;
  onClear: () => void;
}

/** The menus of the filter bar in one popover, for low windows. */
export function CompactFilters({ choices, period, isAnySet, onFilterChange, onClear }: FiltersProps) {
  const [isOpen, setOpen] = useState(false);
  const [view, setView] = useState<FilterChoice['key'] | 'period' | null>(null);
  const isPeriodSet = period.value.period !== 'all';
  const count = choices.filter(({ isSet }) => isSet).length + Number(isPeriodSet);
  const applyFilter = (change: Partial<EmailRecordsFilterState>) => {
    onFilterChange(change);
    setView(null);
  };
  const choice = choices.find(({ key }) => key === view);
  const rows = [
    ...choices,
    { key: 'period' as const, caption: '时间', text: period.label, isSet: isPeriodSet },
  ];
  const menu = (
    <>
      {rows.map(({ key, caption, text, isSet }) => (
        <button key={key} type="button" className={styles.row} onClick={() => setView(key)}>
          {caption}
          <span data-set={isSet || undefined}>{text}</span>
          <ChevronRight size={14} aria-hidden />
        </button>
      ))}
      {isAnySet ? (
        <Button
          tone="quiet"
          size="small"
          onClick={() => {
            onClear();
            setOpen(false);
          }}
        >
          清空全部筛选
        </Button>
      ) : null}
    </>
  );
  const head = (
    <div className={styles.head}>
      <Button tone="quiet" size="small" Icon={ChevronLeft} onClick={() => setView(null)}>
        返回筛选
      </Button>
      <h3>{choice?.listTitle ?? '选择时间范围'}</h3>
    </div>
  );
  return (
    <GeneralPopover
      visible={isOpen}
      onOpenChange={setOpen}
      placement="bottom-end"
      content={
        <div className={styles.panel} role="group" aria-label="筛选发信记录">
          {view === null ? menu : null}
          {choice ? (
            <>
              {head}
              <ChoiceList
                label={choice.listTitle}
                options={choice.options}
                value={choice.value}
                onChoose={(value) => applyFilter(choice.toFilter(value))}
              />
            </>
          ) : null}
          {view === 'period' ? (
            <PeriodChoice
              value={period.value}
              options={EMAIL_RECORD_PERIOD_OPTIONS}
              busy={period.busy}
              head={head}
              onChange={(change) => applyFilter({ start: '', end: '', ...change })}
            />
          ) : null}
        </div>
      }
    >
      <Button
        Icon={Funnel}
        className={styles.trigger}
        aria-expanded={isOpen}
        data-set={count > 0 || undefined}
        onClick={() => {
          setView(null);
          setOpen(!isOpen);
        }}
      >
        {count ? `筛选 (${count})` : '筛选'}
      </Button>
    </GeneralPopover>
  );
}
