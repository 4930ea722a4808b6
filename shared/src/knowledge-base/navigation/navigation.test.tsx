import { act, render, screen, waitFor } from '@testing-library/react';
import { expect, test } from 'vitest';
import { testService } from '../../../../service/testing';
import { ClientStores } from '@/testing/client-stores';
import { startRouter } from '@/testing/start-router';
import { press } from '@/testing/user';
import { openKb } from '../view/navigate';
import { KnowledgeBaseSecondNav } from './KnowledgeBaseSecondNav';

const service = testService();

test('opening a page expands its branch and keeps other folders collapsed', async () => {
  service.signIn('complete');
  startRouter('/knowledge-base/wiki');
  render(<KnowledgeBaseSecondNav />, { wrapper: ClientStores });
  await screen.findByRole('button', { name: '收起 产品' });
  await press('收起 产品');
  await press('收起 市场与买家');
  expect(screen.queryByRole('button', { name: '档案页面 · 壁灯' })).toBeNull();

  act(() => openKb({ view: 'wiki', pagePath: '/wiki/产品/户外照明/壁灯.md' }));
  const page = await screen.findByRole('button', { name: '档案页面 · 壁灯' });
  expect(page.getAttribute('aria-current')).toBe('true');
  screen.getByRole('button', { name: '展开 市场与买家' });

  await press('档案目录 · 公司动态');
  expect(decodeURIComponent(window.location.hash)).toContain('path=/wiki/公司动态/index.md');
  await press('企业档案 · 业务档案');
  await press('业务档案 · 客户触达策略');
  expect(window.location.hash).toContain('slug=outreach-strategy');
});

test('lists only overview and files without a knowledge base', async () => {
  service.signIn('newcomer');
  startRouter('/knowledge-base');
  render(<KnowledgeBaseSecondNav />, { wrapper: ClientStores });
  await waitFor(() => expect(service.requests.some(({ path }) => path === '/kb/overview')).toBe(true));
  expect(screen.getAllByRole('button').map(({ textContent }) => textContent)).toEqual(['概览', '文件管理']);
});
