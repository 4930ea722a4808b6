import { fireEvent, screen } from '@testing-library/react';
import type { Action } from './simulate';

/** A dialog or question covers the page: nothing behind it can be reached. */
export const isCovered = (): boolean => document.querySelector('[role=dialog], [role=alertdialog]') !== null;

/** Presses the newest button with this label or text, if the user can. */
export function press(label: string): Action {
  const found = screen.queryAllByLabelText(label).at(-1) ?? screen.queryAllByText(label).at(-1);
  const button = found?.closest('button');
  return !!button && !button.disabled && button.ariaDisabled !== 'true' && (() => fireEvent.click(button));
}
