import { useRef, type ComponentProps, type ReactNode } from 'react';
import {
  GeneralDropdownEmpty,
  GeneralDropdownItem,
  GeneralDropdownPanel,
  useDropdownKeyboard,
} from '../dropdown';
import { useComboboxProps } from './useComboboxProps';

interface ListOption<Value> {
  value: Value;
  label: string;
  leading?: ReactNode;
  note?: ReactNode;
  /** Stays in the list, but cannot be chosen. */
  disabled?: boolean;
}

interface OptionListProps<Value> extends Pick<
  ComponentProps<typeof GeneralDropdownPanel>,
  'footer' | 'maxHeight' | 'multiple'
> {
  name: string;
  options: readonly ListOption<Value>[];
  chosen: readonly Value[];
  onChoose: (value: Value) => void;
  open: boolean;
  onOpenChange: (open: boolean) => void;
  /** Shown above the options; by default only if there are none. */
  notice?: ReactNode;
  hasError?: boolean;
}

/**
 * A list of options for a popover with a trigger of its own. It closes when an option is chosen, unless `multiple` are allowed.
 * `trigger` has the props of the element that opens it.
 */
export function useOptionList<Value extends string | number>({
  name,
  options,
  chosen,
  onChoose,
  open,
  onOpenChange,
  notice = options.length ? null : <GeneralDropdownEmpty />,
  multiple = false,
  hasError = false,
  ...panel
}: OptionListProps<Value>) {
  const listRef = useRef<HTMLDivElement>(null);
  const choose = (index: number) => {
    const option = options[index];
    if (!option || option.disabled) return;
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
    listRef,
  });
  const trigger = {
    onPress: keyboard.handleTriggerPress,
    webDomProps: useComboboxProps(keyboard, open, hasError),
  };
  const content = (
    <GeneralDropdownPanel
      {...panel}
      ariaLabel={name}
      listRef={listRef}
      id={keyboard.listId}
      multiple={multiple}
    >
      {notice}
      {options.map(({ value, ...option }, index) => (
        <GeneralDropdownItem
          {...option}
          key={value}
          id={keyboard.getOptionId(index)}
          selected={chosen.includes(value)}
          active={index === keyboard.activeIndex}
          multiple={multiple}
          onPress={() => choose(index)}
          onLayout={keyboard.registerItemLayout(index)}
        />
      ))}
    </GeneralDropdownPanel>
  );
  return { trigger, content };
}
