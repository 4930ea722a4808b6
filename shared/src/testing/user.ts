import { screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { Toast } from '@/platform/toast/toast-store';

export const user = userEvent.setup();

/** Keeps notices on the screen, as if the pointer were on them. They last seconds, and so can a press on a busy machine. */
export const keepNotices = () =>
  Toast.subscribe(({ visible }) => visible && queueMicrotask(() => Toast.pause()));

/**
 * Presses a button as soon as it is shown.
 * @param where `within(element)`, if other parts of the page have such a button too
 */
export const press = async (
  name: string | RegExp,
  where: Pick<typeof screen, 'findByRole'> = screen,
): Promise<void> => user.click(await where.findByRole('button', { name }));

// Faster on large pages.
export const pressLabel = async (label: string | RegExp): Promise<void> =>
  user.click(await screen.findByLabelText(label));
export const pressText = async (text: string): Promise<void> => user.click(await screen.findByText(text));
