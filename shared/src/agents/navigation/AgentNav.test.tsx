import { render, screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, test } from 'vitest';
import { ClientStores } from '@/testing/client-stores';
import { startRouter } from '@/testing/start-router';
import { testService } from '../../../../service/testing';
import { readAgentRouteState } from '../address';
import { AgentNav } from './AgentNav';

const service = testService({ as: 'complete' });

test('finds, opens and deletes an audience, then returns to the list of audiences', async () => {
  const user = userEvent.setup();
  startRouter('/agent');
  render(<AgentNav />, { wrapper: ClientStores });
  await user.click(await screen.findByRole('button', { name: '欧洲灯具买家' }));
  expect(readAgentRouteState().agentId).toBe(7);
  expect(screen.getByRole('button', { name: '欧洲灯具买家' }).ariaCurrent).toBe('true');

  expect(screen.getByRole('button', { name: '北美户外渠道' })).toBeTruthy();
  await user.click(screen.getByRole('button', { name: '搜索客群' }));
  await user.type(screen.getByRole('textbox'), '灯具');
  expect(screen.queryByRole('button', { name: '北美户外渠道' })).toBeNull();
  await user.clear(screen.getByRole('textbox'));

  await user.click(screen.getByRole('button', { name: '更多操作：欧洲灯具买家' }));
  await user.click(await screen.findByText('删除客群'));
  // The deleted audience disappears even if the list cannot be reloaded.
  service.faults.add({ path: '/agents', method: 'GET', status: 500 });
  await user.click(within(screen.getByRole('dialog')).getByRole('button', { name: '删除' }));
  await waitFor(() => expect(readAgentRouteState().agentId).toBeNull());
  await user.type(screen.getByRole('textbox'), '灯具');
  expect(await screen.findByText('未找到匹配的客群')).toBeTruthy();
});

test('shows an error instead of an empty list when loading fails', async () => {
  const user = userEvent.setup();
  startRouter('/agent');
  const heal = service.faults.add({ path: '/agents', method: 'GET', status: 500 });
  render(<AgentNav />, { wrapper: ClientStores });
  const retry = await screen.findByRole('button', { name: '重试' });
  heal();
  await user.click(retry);
  expect(await screen.findByRole('button', { name: '欧洲灯具买家' })).toBeTruthy();
});
