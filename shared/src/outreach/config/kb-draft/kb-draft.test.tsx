import { render, screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { beforeEach, expect, test } from 'vitest';
import { desktopToastConfig, ToastComponent } from '@/platform/toast';
import { ClientStores } from '@/testing/client-stores';
import { testService } from '../../../../../service/testing';
import { resetOutreachFeatures } from '../../state/features';
import { OutreachConfigSidebar } from '../OutreachConfigSidebar';

const service = testService({ as: 'complete' });
const user = userEvent.setup();
const LUNA = 21;
const press = async (name: string | RegExp) => user.click(await screen.findByRole('button', { name }));

beforeEach(async () => {
  resetOutreachFeatures();
  // The form that offers a draft.
  await fetch('http://service.test/standin/features', {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify({ form_v2: false }),
  });
});

test('a draft is compared, corrected and taken over, and what was typed is not lost by a press beside it', async () => {
  render(
    <>
      <OutreachConfigSidebar open agentId={LUNA} onClose={() => {}} containerWidth={1400} overlay />
      <ToastComponent config={desktopToastConfig} />
    </>,
    { wrapper: ClientStores },
  );
  service.faults.add({ path: '/agents/outreach/preferences/kb-draft', slow: 200 });
  await press('开始优化');
  await screen.findByRole('dialog', { name: '正在读取企业档案并生成配置' });
  // The page asks before it goes.
  const leaving = new Event('beforeunload', { cancelable: true });
  window.dispatchEvent(leaving);
  expect(leaving.defaultPrevented).toBe(true);

  const preview = within(await screen.findByRole('dialog', { name: '用企业档案优化配置' }));
  const calm = new Event('beforeunload', { cancelable: true });
  window.dispatchEvent(calm);
  expect(calm.defaultPrevented).toBe(false);
  const profile = preview.getAllByRole('textbox', { name: '触达池画像' }).at(-1)!;
  await user.clear(profile);
  await user.type(profile, '只要德国的连锁零售商');
  await user.click(preview.getByRole('button', { name: '关闭弹窗' }));
  await press('继续编辑');
  await press('应用优化配置');
  await screen.findByText('已写入表单，请检查后点击「保存配置」');
  expect(screen.getByDisplayValue('只要德国的连锁零售商')).toBeTruthy();

  await press('保存配置');
  await waitFor(() =>
    expect(service.sent(`PUT /agents/${LUNA}`)).toMatchObject([
      {
        name: 'Luna',
        prompt_slots: {
          prospect: {
            target_profile_description: '只要德国的连锁零售商',
            targeting: { mode: 'profile', countries: ['us', 'de'] },
          },
        },
      },
    ]),
  );
});
