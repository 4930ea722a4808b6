import { DROPDOWN_MIN_WIDTH } from '../dropdown';
import { GeneralPopover, type GeneralPopoverProps } from '../popover';

/** The popover of a select: below its trigger and at least as wide. */
export function SelectPopover({
  minWidth = DROPDOWN_MIN_WIDTH,
  ...props
}: Pick<GeneralPopoverProps, 'visible' | 'onOpenChange' | 'disabled' | 'content' | 'children'> & {
  minWidth?: number | undefined;
}) {
  return (
    <GeneralPopover
      {...props}
      placement="bottom-start"
      offset={6}
      matchTriggerWidth
      matchTriggerMinWidth={minWidth}
    />
  );
}
