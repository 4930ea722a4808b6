import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { beforeEach, test, vi } from 'vitest';
import { ClientStores } from '@/testing/client-stores';
import { startRouter } from '@/testing/start-router';
import { files } from '../../../../service/files/seed';
import { testService } from '../../../../service/testing';
import SharingFilePage from './SharingFilePage';

const service = testService();
beforeEach(() => void vi.spyOn(console, 'error').mockReturnValue());

const CUSTOMS = 'customs/u-complete/106.json';
function open(key: string): void {
  startRouter(`/sharing-file?sharing_file_key=${encodeURIComponent(key)}`);
  render(<SharingFilePage />, { wrapper: ClientStores });
}

test('shows a shared report to a guest', async () => {
  const report = service.world
    .get(files)
    .find(({ chat_id, source }) => chat_id === 102 && source === 'report');
  open(report!.key);
  await screen.findByRole('heading', { name: /Nordwind/ });
});

test.each([
  { file: { meta: { type: 'report', file_name: 'A.MD' }, content: '# 法国' }, shows: '法国' },
  { file: { meta: { type: 'report', file_name: '报价单.xlsx' } }, shows: '暂不支持 XLSX 后缀的文件' },
  { file: { meta: { type: 'other', file_name: 'readme' } }, shows: '暂不支持 README 后缀的文件' },
  { file: { meta: { type: 'other', file_name: 'a.markdown' } }, shows: '文件内容为空' },
  { file: { meta: { type: 'tendata', file_name: 'a.json' } }, shows: '加载失败: 无效的 Tendata 文件' },
])('$file.meta.file_name shows "$shows"', async ({ file, shows }) => {
  service.faults.add({ path: '/sharing/file/*', body: file });
  open('any/file');
  await screen.findByText(shows);
});

test('retries a failed load; a link without a key is invalid', async () => {
  service.faults.add({ path: '/sharing/file/*', status: 500, times: 1 });
  open(CUSTOMS);
  await userEvent.click(await screen.findByRole('button', { name: '重试' }));
  await screen.findByText('Tendata 企业数据报告');
  open('');
  await screen.findByText('加载失败: 无效的分享链接');
});
