import { useRef, type ComponentProps, type ReactNode } from 'react';
import {
  DROPDOWN_MIN_WIDTH,
  GeneralDropdownEmpty,
  GeneralDropdownItem,
  GeneralDropdownPanel,
  useDropdownKeyboard,
} from '@/design/controls/dropdown';
import { GeneralPopover } from '@/design/controls/popover';
import type { FilterOption } from '../../data/countries';

interface ChoiceMenuProps {
  name: string;
  options: readonly FilterOption[];
  chosen: readonly string[];
  onChoose: (value: string) => void;
  /** Allows several options and stays open. */
  multiple?: boolean;
  minWidth?: number;
  open: boolean;
  onOpenChange: (open: boolean) => void;
  /** Renders the trigger with the given props. */
  children: (trigger: ComponentProps<'button'>) => ReactNode;
}

/** A dropdown of options for a button outside a form. */
export function ChoiceMenu(props: ChoiceMenuProps) {
  const { name, options, chosen, onChoose, multiple = false, open, onOpenChange } = props;
  const list = useRef<HTMLDivElement>(null);
  const choose = (index: number) => {
    const option = options[index];
    if (!option) return;
    if (!multiple) onOpenChange(false);
    onChoose(option.value);
  };
  const keyboard = useDropdownKeyboard({
    open,
    optionCount: options.length,
    onOpenChange,
    onCommit: choose,
    getSelectedIndex: () => options.findIndex(({ value }) => chosen.includes(value)),
    commitOnSpace: true,
    listRef: list,
  });
  return (
    <GeneralPopover
      visible={open}
      onOpenChange={onOpenChange}
      placement="bottom-start"
      offset={6}
      matchTriggerWidth
      matchTriggerMinWidth={props.minWidth ?? DROPDOWN_MIN_WIDTH}
      content={
        <GeneralDropdownPanel ariaLabel={name} listRef={list} id={keyboard.listId} multiple={multiple}>
          {options.length ? null : <GeneralDropdownEmpty />}
          {options.map(({ value, label }, index) => (
            <GeneralDropdownItem
              key={value}
              id={keyboard.getOptionId(index)}
              label={label}
              selected={chosen.includes(value)}
              active={index === keyboard.activeIndex}
              multiple={multiple}
              onPress={() => choose(index)}
              onLayout={keyboard.registerItemLayout(index)}
            />
          ))}
        </GeneralDropdownPanel>
      }
    >
      {props.children({
        onClick: () => (open ? onOpenChange(false) : keyboard.handleTriggerPress()),
        onKeyDown: keyboard.handleTriggerKeyDown,
        'aria-haspopup': 'listbox',
        'aria-expanded': open,
        'aria-controls': open ? keyboard.listId : undefined,
        'aria-activedescendant': keyboard.activeOptionId,
      })}
    </GeneralPopover>
  );
}
