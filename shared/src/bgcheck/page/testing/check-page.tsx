import { render, screen } from '@testing-library/react';
import { vi } from 'vitest';
import { SECOND } from '../../../../../service/core/clock';
import { MIN_AWAY_MS } from '@/platform/on-return';
import { ClientStores } from '@/testing/client-stores';
import { startRouter } from '@/testing/start-router';
import { pressLabel, user } from '@/testing/user';
import { createBackgroundCheckTask } from '../../api';
import CustomerSearchPage from '../CustomerSearchPage';

export function renderPage(address = '/bgcheck') {
  startRouter(address);
  return render(<CustomerSearchPage />, { wrapper: ClientStores });
}

/** The text box for companies. */
export const field = () => screen.findByLabelText<HTMLTextAreaElement>(/^输入需要背调/);

/** Finds the tab of a check's chat. Queries by role take seconds with this many rows. */
export const findTab = (label: RegExp) => screen.findByText(label, { selector: '[role=tab] *, [role=tab]' });

/** Types companies and confirms their checks. */
export async function check(companies: string) {
  await user.type(await field(), companies);
  await pressLabel('开始背调');
  await pressLabel('确认并开始');
}

/** Starts checks on another device. */
export const checkElsewhere = (...names: string[]) =>
  createBackgroundCheckTask({
    client_token: 'elsewhere',
    source: 'info',
    confirmed: true,
    companies: names.map((company_name) => ({ company_name })),
  });

const { now } = Date;
/** Advances only `Date.now`, as after the computer was asleep. */
export const sleepFor = (seconds: number) =>
  vi.spyOn(Date, 'now').mockImplementation(() => now() + seconds * SECOND);

/** Returns to the window after long enough for the page to reload its data. */
export function returnToWindow() {
  sleepFor((2 * MIN_AWAY_MS) / SECOND);
  window.dispatchEvent(new Event('focus'));
}
