import { nextOrder } from '@/design/overlay/overlay-stack';
import type { AnchorRect } from '../popover';

interface DatePickerRequest {
  value: string;
  min?: string | undefined;
  max?: string | undefined;
  /** Called with the picked date, never with an empty string. */
  onChange: (date: string) => void;
  /** The picker opens below this. */
  anchor: AnchorRect;
}

const BLUR_DELAY_MS = 150;
const GAP = 4;
const MIN_WIDTH = 140;

/** Opens the browser's date picker below the anchor, through an invisible date input. */
export function openWebDatePicker({ value, min, max, onChange, anchor }: DatePickerRequest): void {
  if (typeof document === 'undefined') return;
  const opener = document.activeElement;
  const input = document.createElement('input');
  input.type = 'date';
  input.value = value;
  if (min) input.min = min;
  if (max) input.max = max;
  input.tabIndex = -1;
  input.ariaLabel = '选择日期';
  // Marked as the topmost overlay: an open dialog would otherwise reclaim the focus and close the picker.
  input.dataset['overlay'] = String(nextOrder());
  Object.assign(input.style, {
    position: 'fixed',
    top: `${anchor.y + anchor.height + GAP}px`,
    left: `${anchor.x}px`,
    width: `${Math.max(anchor.width, MIN_WIDTH)}px`,
    height: '36px',
    margin: '0',
    padding: '0',
    border: '0',
    opacity: '0.01',
    zIndex: '10000',
    // Controls below the input stay clickable.
    pointerEvents: 'none',
  });

  const remove = () => {
    input.removeEventListener('change', change);
    input.removeEventListener('blur', blur);
    input.removeEventListener('keydown', keyDown);
    input.remove();
  };
  const restoreFocus = () => {
    if (opener instanceof HTMLElement) opener.focus({ preventScroll: true });
  };
  function change() {
    if (input.value) onChange(input.value);
    const focused = document.activeElement === input;
    remove();
    if (focused) restoreFocus();
  }
  // The change event may arrive just after blur and must still be reported.
  const blur = () => setTimeout(remove, BLUR_DELAY_MS);
  // After the picker is dismissed, the invisible input still has the focus: its keys belong to the visible field.
  function keyDown(event: KeyboardEvent) {
    restoreFocus();
    if (event.key !== 'Enter' && event.key !== ' ') return;
    event.preventDefault();
    if (opener instanceof HTMLElement) opener.click();
  }
  input.addEventListener('change', change);
  input.addEventListener('blur', blur);
  input.addEventListener('keydown', keyDown);
  document.body.append(input);

  requestAnimationFrame(() => {
    // Without focus there would be no blur event to remove the input after the picker is dismissed.
    input.focus({ preventScroll: true });
    try {
      input.showPicker();
    } catch {
      input.click();
    }
  });
}
