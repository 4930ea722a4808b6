import type { MouseEvent } from 'react';

/** Whoever marks a text to copy it presses nothing. Keys mark none. */
export const endsMarking = ({ detail }: MouseEvent): boolean =>
  detail > 0 && window.getSelection()?.type === 'Range';

/** A press on something in the row that has a press of its own, or the end of marking text. */
export const isMeantElsewhere = (event: MouseEvent): boolean => {
  const { target, currentTarget } = event;
  const control = (target as Element).closest('a,button,input,[role=button],[role=checkbox]');
  const isOther = control !== null && currentTarget.contains(control) && !control.matches('[data-opens-row]');
  return isOther || endsMarking(event);
};

/** The right button opens the row's own menu in place of the browser's; marked text is to be copied. */
export const opensMenu =
  (open: () => void) =>
  (event: MouseEvent): void => {
    if (window.getSelection()?.toString()) return;
    event.preventDefault();
    open();
  };
