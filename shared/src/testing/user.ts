import { screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';

export const user = userEvent.setup();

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
