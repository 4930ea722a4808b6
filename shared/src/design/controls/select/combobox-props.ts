import type { useDropdownKeyboard } from '../dropdown';
import type { PressableProps } from '../pressable';

/** The attributes and the key handler of a trigger that opens a list. */
export const comboboxProps = (
  keyboard: ReturnType<typeof useDropdownKeyboard>,
  open: boolean,
  hasError: boolean,
): PressableProps['webDomProps'] => ({
  'aria-haspopup': 'listbox',
  'aria-expanded': open,
  'aria-controls': open ? keyboard.listId : undefined,
  'aria-activedescendant': keyboard.activeOptionId,
  'aria-invalid': hasError || undefined,
  onKeyDown: keyboard.handleTriggerKeyDown,
});
