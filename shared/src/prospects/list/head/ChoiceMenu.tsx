import type { ComponentProps, ReactNode } from 'react';
import { buttonTrigger } from '@/design/controls/menu';
import { SelectPopover, useOptionList } from '@/design/controls/select';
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
export function ChoiceMenu({ minWidth, children, ...list }: ChoiceMenuProps) {
  const { open, onOpenChange } = list;
  const { trigger, content } = useOptionList(list);
  const onPress = () => (open ? onOpenChange(false) : trigger.onPress());
  return (
    <SelectPopover visible={open} onOpenChange={onOpenChange} minWidth={minWidth} content={content}>
      {children(buttonTrigger({ ...trigger, onPress }))}
    </SelectPopover>
  );
}
