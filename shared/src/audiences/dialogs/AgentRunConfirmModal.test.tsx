import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, test, vi } from 'vitest';
import { ClientStores } from '@/testing/client-stores';
import { testService } from '../../../../service/testing';
import { AgentRunConfirmModal, type AgentRunConfirmProps } from './AgentRunConfirmModal';

const service = testService({ as: 'complete' });

test('keeps the saved number of companies while the membership is unknown', async () => {
  service.faults.add({ path: '/users/:id/points', status: 500 });
  const onConfirm = vi.fn<AgentRunConfirmProps['onConfirm']>();
  const props = { agentName: '', promptSlots: { run: { target_lead_count: 10 } }, submitting: false };
  render(<AgentRunConfirmModal {...props} onConfirm={onConfirm} onCancel={vi.fn<() => void>()} />, {
    wrapper: ClientStores,
  });
  await userEvent.click(screen.getByRole('button', { name: '确认找客' }));
  expect(onConfirm).toHaveBeenCalledWith('hunter', false, 10);
});
