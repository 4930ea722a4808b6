import { fireEvent, screen } from '@testing-library/react';
import type { Action } from './simulate';

/** A dialog or question covers the page: nothing behind it can be reached. */
export const isCovered = (): boolean =>
  // In jsdom `querySelector` takes several times as long.
  document.querySelectorAll('[role=dialog], [role=alertdialog]').length > 0;

/** Presses the newest button with this label or text, if the user can. */
export function press(label: string): Action {
  const found = screen.queryAllByLabelText(label).at(-1) ?? screen.queryAllByText(label).at(-1);
  const button = found?.closest('button');
  return !!button && !button.disabled && button.ariaDisabled !== 'true' && (() => fireEvent.click(button));
}

/** The dialog in front, if any. */
export const frontDialog = (): Element | undefined =>
  [...document.querySelectorAll('[role=dialog], [role=alertdialog]')].at(-1);

/** The accessible name of a button, without a count at its end. */
export const nameOfButton = ({ ariaLabel, textContent }: Element): string | undefined =>
  ariaLabel ?? textContent?.replace(/\d+$/, '');

/** Like `press`, but only in the dialog in front, if there is one. `before` runs right before the press. */
export function pressInFront(name: string, before = () => {}, within = frontDialog()): Action {
  const all = [...(within ?? document).querySelectorAll('button:enabled, [role=button]')];
  const button = all.findLast((one) => nameOfButton(one) === name && one.ariaDisabled !== 'true');
  return (
    !!button &&
    (() => {
      before();
      fireEvent.click(button);
    })
  );
}
