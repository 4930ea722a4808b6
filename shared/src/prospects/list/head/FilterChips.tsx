/*
 * Shows filter conditions as chips that edit the filter in place, followed by a button that opens
 * the dialog with the others. The filter belongs to the caller: a chip builds a new filter object,
 * passes it to onChange and shows the result once it comes back as a prop. The only local state is
 * the field of the open chip, so no two chips are open at once. The runtime type of a field's
 * value picks the control: a boolean toggles, a string opens a keyword input, and other values
 * open a list of options.
 */
import { ChevronDown, Funnel, X } from 'lucide-react';
import { useState, type ComponentProps, type ReactNode } from 'react';
import { GeneralSearchInput } from '@/design/controls/field';
import { GeneralPopover } from '@/design/controls/popover';
import type { FilterField, ProspectAdvancedFilter } from '../../filter/model';
import type { FilterSources } from '../../filter/props';
import {
  chipOptions,
  chipValue,
  FILTER_CHIPS,
  hiddenConditions,
  toggleChoice,
  withoutChip,
  type FilterChip,
} from './chips';
import styles from './chips.module.css';
import { ChoiceMenu } from './ChoiceMenu';

interface FilterChipsProps {
  filter: ProspectAdvancedFilter;
  /**
   * Receives the complete next filter, not just the changed field.
   */
  onChange: (filter: ProspectAdvancedFilter) => void;
  sources: FilterSources;
  /** For narrow lists: shows the active conditions instead of the primary ones. */
  isDense: boolean;
  onOpenDialog: () => void;
  /** Content before the chips. */
  leading: ReactNode;
}

/** Conditions as editable chips, and a button for the others. */
export function FilterChips({ filter, onChange, sources, isDense, onOpenDialog, leading }: FilterChipsProps) {
  const [openField, setOpenField] = useState<FilterField | null>(null);
  // Drives the label of the last button: 2 gives '2 个筛选条件', while 0 gives '更多条件' without the
  // active mark.
  const hidden = hiddenConditions(filter);
  // A wide list shows a fixed set, whether or not the chips have values. A dense list shows
  // switches, the open chip and chips with a value.
  const isShown = (chip: FilterChip) => {
    if (!isDense) return chip.isPrimary;
    // The open one is empty while the user replaces its value.
    return (
      chip.condition.control === 'switch' || chip.field === openField || chipValue(chip, filter, sources)
    );
  };
  // The first chip is split off to share a span with the caption. If no chip is shown, it is
  // undefined and renders nothing. Closing resets the state only if this chip is still the open
  // one, so a late close from one chip cannot shut another that has just opened.
  const [first, ...others] = FILTER_CHIPS.filter(isShown).map((chip) => (
    <Chip
      key={chip.field}
      {...{ chip, filter, onChange, sources }}
      isOpen={chip.field === openField}
      setIsOpen={(isOpen) =>
        setOpenField((current) => (isOpen ? chip.field : current === chip.field ? null : current))
      }
    />
  ));
  return (
    <div className={styles.line}>
      {leading}
      <span className={styles.start}>
        <span className={styles.caption}>筛选</span>
        {first}
      </span>
      {others}
      <button
        type="button"
        className={styles.more}
        data-active={hidden > 0 || undefined}
        aria-haspopup="dialog"
        onClick={onOpenDialog}
      >
        <Funnel size={14} aria-hidden />
        {hidden ? `${hidden} 个筛选条件` : '更多条件'}
      </button>
    </div>
  );
}

interface ChipProps extends Pick<FilterChipsProps, 'filter' | 'onChange' | 'sources'> {
  chip: FilterChip;
  isOpen: boolean;
  setIsOpen: (isOpen: boolean) => void;
}

function Chip({ chip, filter, onChange, sources, isOpen, setIsOpen }: ChipProps) {
  const value = chipValue(chip, filter, sources);
  const chosen = filter[chip.field];
  // Decided by the value, not by chip.condition.control, so a switch field must hold true or false
  // even when it is off.
  const isSwitch = typeof chosen === 'boolean';
  // Shared by all three controls, which differ only in the trigger props. The clear button is a
  // sibling of the trigger because HTML does not allow a button inside a button.
  const renderChip = (trigger: ComponentProps<'button'>) => (
    <span className={styles.chip} data-active={value ? true : undefined} data-open={isOpen || undefined}>
      <button type="button" className={styles.open} {...trigger}>
        {chip.label}
        {value ? <span className={styles.value}>{value}</span> : null}
        {value || isSwitch ? null : <ChevronDown size={14} aria-hidden />}
      </button>
      {value ? (
        <button
          type="button"
          className={styles.clear}
          aria-label={`清除${chip.label}`}
          onClick={() => {
            // Closing as well means that in a dense list the chip goes away once its value is
            // gone, unless it is a switch.
            setIsOpen(false);
            onChange(withoutChip(filter, chip));
          }}
        >
          <X size={12} aria-hidden />
        </button>
      ) : null}
    </span>
  );
  if (isSwitch)
    return renderChip({
      'aria-pressed': chosen,
      onClick: () => onChange({ ...filter, [chip.field]: !chosen }),
    });
  // Each edit of the text changes the filter at once; submitting only closes the popover.
  if (typeof chosen === 'string')
    return (
      <GeneralPopover
        visible={isOpen}
        onOpenChange={setIsOpen}
        placement="bottom-start"
        offset={6}
        content={
          <div className={styles.keyword} role="dialog" aria-label={`${chip.label}关键词`}>
            <GeneralSearchInput
              value={chosen}
              onChangeText={(text) => onChange({ ...filter, [chip.field]: text })}
              onSubmitEditing={() => setIsOpen(false)}
              placeholder={`输入${chip.label}关键词`}
              autoFocus
            />
          </div>
        }
      >
        {renderChip({
          'aria-haspopup': 'dialog',
          'aria-expanded': isOpen,
          onClick: () => setIsOpen(!isOpen),
        })}
      </GeneralPopover>
    );
  // Options are built only while the menu is open. Chosen values become strings to match the
  // option values, so [3] is passed as ['3'].
  return (
    <ChoiceMenu
      name={`${chip.label}选项`}
      options={isOpen ? chipOptions(chip, sources) : []}
      chosen={Array.isArray(chosen) ? chosen.map(String) : []}
      onChoose={(option) => onChange(toggleChoice(filter, chip, sources, option))}
      multiple
      open={isOpen}
      onOpenChange={setIsOpen}
    >
      {renderChip}
    </ChoiceMenu>
  );
}
