import { nextOrder } from '@/design/overlay/escape';
import type { AnchorRect } from '../popover';

export interface DatePickerRequest {
  value: string;
  min?: string | undefined;
  max?: string | undefined;
  /** Called with the date that was picked, never with the empty text. */
  onChange: (date: string) => void;
  /** The picker opens below this. */
  anchor: AnchorRect;
}

const BLUR_DELAY_MS = 150;
const GAP = 4;
const MIN_WIDTH = 140;

/** Shows the browser's own date picker below a place of the window, by means of an unseen date input. */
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
  // An overlay above whatever is open: a dialog would otherwise take the focus back and so close the picker.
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
    // What it covers stays pressable.
    pointerEvents: 'none',
  });

  const remove = () => {
    input.removeEventListener('change', change);
    input.removeEventListener('blur', blur);
    input.removeEventListener('keydown', keyDown);
    input.remove();
  };
  const giveFocusBack = () => {
    if (opener instanceof HTMLElement) opener.focus({ preventScroll: true });
  };
  function change() {
    if (input.value) onChange(input.value);
    const focused = document.activeElement === input;
    remove();
    if (focused) giveFocusBack();
  }
  // A choice may arrive together with the loss of focus and must still be reported.
  const blur = () => setTimeout(remove, BLUR_DELAY_MS);
  // Keys arrive here once the picker is closed without a choice. For the user that is the field itself.
  function keyDown(event: KeyboardEvent) {
    giveFocusBack();
    if (event.key !== 'Enter' && event.key !== ' ') return;
    event.preventDefault();
    if (opener instanceof HTMLElement) opener.click();
  }
  input.addEventListener('change', change);
  input.addEventListener('blur', blur);
  input.addEventListener('keydown', keyDown);
  document.body.append(input);

  requestAnimationFrame(() => {
    // Without the focus there would be no blur, and a dismissed picker would leave the input behind.
    input.focus({ preventScroll: true });
    try {
      input.showPicker();
    } catch {
      input.click();
    }
  });
}
