import { installFieldUndo } from '@/design/controls/input/field-undo';
import { selectReadingAlone } from '@/design/controls/text/select-reading';
import { followMovedPresses } from '@/design/overlay/moved-press';
import { detectReturn } from '@/platform/detect-return';
import { openEarlierNotifications } from '@/shell/frame/earlier-notifications';

/** Starts features that the first screen does not need. */
export function startDeferredFeatures(): void {
  installFieldUndo();
  selectReadingAlone();
  followMovedPresses();
  detectReturn();
  openEarlierNotifications();
  if (!CSS.supports('field-sizing', 'content'))
    void import('./grow-text-boxes').then(({ growTextBoxes }) => growTextBoxes());
}
