import { fireEvent, render, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { ClientStores } from '@/testing/client-stores';
import { testService } from '../../../../../service/testing';
import { MobileChatMenu } from './MobileChatMenu';

const service = testService({ as: 'complete' });

test('shows an error instead of "no files" when loading fails', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const mend = service.faults.add({ path: '/files', status: 503 });
  render(<MobileChatMenu />, { wrapper: ClientStores });
  const retry = await screen.findByRole('button', { name: '重试' });
  expect(screen.queryByText('暂未生成文件')).toBeNull();
  mend();
  fireEvent.click(retry);
  await screen.findByText('暂未生成文件');
});
