import { render, screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it } from 'vitest';
import { ClientStores } from '@/testing/client-stores';
import { startRouter } from '@/testing/start-router';
import { testService } from '../../../../service/testing';
import MobileAccountSecurityPage from './MobileAccountSecurityPage';

const service = testService({ as: 'complete' });

it('a running deletion cannot be cancelled', async () => {
  startRouter('/mobile-account-security');
  render(<MobileAccountSecurityPage />, { wrapper: ClientStores });
  service.faults.add({ path: '/auth/account', status: 400, times: 1 });
  const refuse = service.hold('DELETE /auth/account');
  await userEvent.click(await screen.findByText('注销账号'));
  await userEvent.type(await screen.findByRole('textbox', { name: '手机验证码' }), '123456');
  await userEvent.click(screen.getByText('确认注销'));
  const question = within(await screen.findByRole('dialog', { name: '确认注销账号？' }));
  const cancel = question.getByText('取消');
  await userEvent.click(question.getByText('确认注销'));
  await userEvent.click(cancel);
  expect(screen.queryByText('注销中...')).not.toBeNull();
  refuse();
  await waitFor(() => expect(screen.queryByText('注销中...')).toBeNull());
});
