import type { MouseEvent } from 'react';

/** Whether a click ends a text selection and is therefore not a press. Clicks by keyboard have `detail` 0. */
export const endsTextSelection = ({ detail }: MouseEvent): boolean =>
  detail > 0 && window.getSelection()?.type === 'Range';

/** Whether a click on a row belongs to a control inside of it or ends a text selection. */
export const isPressOnControl = (event: MouseEvent): boolean => {
  const { target, currentTarget } = event;
  const control = (target as Element).closest('a,button,input,[role=button],[role=checkbox]');
  const isOther = control !== null && currentTarget.contains(control) && !control.matches('[data-opens-row]');
  return isOther || endsTextSelection(event);
};

/** Opens a custom context menu; keeps the browser's menu for selected text, which offers to copy it. */
export const openContextMenu =
  (open: () => void) =>
  (event: MouseEvent): void => {
    if (window.getSelection()?.toString()) return;
    event.preventDefault();
    open();
  };
