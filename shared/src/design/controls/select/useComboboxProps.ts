import type { useDropdownKeyboard } from '../dropdown';
import { useFieldDescription } from '../input';
import type { PressableProps } from '../pressable';

/** ARIA attributes and key handler for the trigger of a list. */
export function useComboboxProps(
  keyboard: ReturnType<typeof useDropdownKeyboard>,
  open: boolean,
  hasError: boolean,
): PressableProps['webDomProps'] {
  const frame = useFieldDescription();
  return {
    ...frame,
    'aria-invalid': hasError || frame['aria-invalid'],
    'aria-haspopup': 'listbox',
    'aria-expanded': open,
    'aria-controls': open ? keyboard.listId : undefined,
    'aria-activedescendant': keyboard.activeOptionId,
    onKeyDown: keyboard.handleTriggerKeyDown,
  };
}
