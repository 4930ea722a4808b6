import { ChevronDown } from 'lucide-react';
import { useState } from 'react';
import { Button } from '@/design/controls/button';
import { FormDialog } from '@/design/controls/modal';
import {
  EMPTY_OUTREACH_POOL_FILTER,
  isSameOutreachPoolFilter,
  listOutreachPoolFilterDimensions,
  type OutreachPoolFilter,
} from '../model/pool-filter';
import styles from './pickers.module.css';
import { PoolFilterSections } from './PoolFilterSections';
import type { OutreachPoolFilterModalProps } from './props';

/** The board's filter dialog. Changes apply when the user clicks "完成". */
export function OutreachPoolFilterModal(props: OutreachPoolFilterModalProps) {
  const { initialCriteria, resultCount, onApply, onClose } = props;
  const [filter, setFilter] = useState(initialCriteria);
  const apply = (chosen: OutreachPoolFilter) => {
    onApply(chosen);
    onClose();
  };
  const conditions = listOutreachPoolFilterDimensions(filter);
  const isDirty = !isSameOutreachPoolFilter(filter, initialCriteria);
  return (
    <FormDialog
      visible
      onClose={onClose}
      title="筛选数据"
      width={576}
      fills
      head={<Conditions names={conditions} />}
      foot={
        <>
          <p className={styles.found} role="status">
            {isDirty ? '有改动，点完成后重新筛选' : `已筛出 ${resultCount} 条`}
          </p>
          {conditions.length ? (
            <Button onClick={() => apply(EMPTY_OUTREACH_POOL_FILTER)}>清空筛选条件</Button>
          ) : null}
          <Button tone="primary" onClick={() => apply(filter)}>
            完成
          </Button>
        </>
      }
    >
      <PoolFilterSections
        filter={filter}
        onChange={(change) => setFilter((before) => ({ ...before, ...change }))}
        members={props.filterOptionMembers}
        tags={props.availableTags}
      />
    </FormDialog>
  );
}

/** Shows how many conditions are set and, when expanded, which. */
function Conditions({ names }: { names: readonly string[] }) {
  const [isOpen, setOpen] = useState(false);
  const text = `已选 ${names.length} 项条件`;
  if (!names.length) return <p className={styles.conditions}>{text}</p>;
  return (
    <div className={styles.conditions}>
      <button type="button" aria-expanded={isOpen} onClick={() => setOpen(!isOpen)}>
        {text}
        <ChevronDown size={14} aria-hidden />
      </button>
      {isOpen ? (
        <ul>
          {names.map((name) => (
            <li key={name}>{name}</li>
          ))}
        </ul>
      ) : null}
    </div>
  );
}
