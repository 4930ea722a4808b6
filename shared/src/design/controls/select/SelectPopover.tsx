import { DROPDOWN_MIN_WIDTH } from '../dropdown';
import { GeneralPopover, type GeneralPopoverProps } from '../popover';

/** The list of a select floats below its trigger and is as wide. */
export function SelectPopover(
  props: Pick<GeneralPopoverProps, 'visible' | 'onOpenChange' | 'disabled' | 'content' | 'children'>,
) {
  return (
    <GeneralPopover
      {...props}
      placement="bottom-start"
      offset={6}
      matchTriggerWidth
      matchTriggerMinWidth={DROPDOWN_MIN_WIDTH}
    />
  );
}
