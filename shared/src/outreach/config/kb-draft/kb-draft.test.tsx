import { act, render, screen, waitFor, within } from '@testing-library/react';
import { beforeEach, expect, test, vi } from 'vitest';
import { deepPatch } from '@/platform/deep-patch';
import { desktopToastConfig, ToastComponent } from '@/platform/toast';
import { ClientStores } from '@/testing/client-stores';
import { canClosePage } from '@/testing/can-close-page';
import { press, user } from '@/testing/user';
import { agents } from '../../../../../service/agents/seed';
import { testService } from '../../../../../service/testing';
import { mergeOutreachPromptSlots } from '../../model/default-form';
import { resetOutreachFeatures } from '../../state/features';
import { OutreachConfigSidebar } from '../OutreachConfigSidebar';
import { readFormSettings } from './draft-settings';
import { OutreachKbOptimizeOverlay } from './OutreachKbOptimizeOverlay';
import { TargetingFields } from './TargetingFields';

const service = testService({ as: 'complete' });
const LUNA = 21;

beforeEach(() => {
  resetOutreachFeatures();
  // Only the full form offers a draft.
  service.faults.add({ path: '/outreach/features', body: { data: { flags: { form_v2: false } } } });
});

test('reviews, edits and applies a draft; closing the preview with edits requires confirmation', async () => {
  render(
    <>
      <OutreachConfigSidebar open agentId={LUNA} onClose={() => {}} containerWidth={1400} overlay />
      <ToastComponent config={desktopToastConfig} />
    </>,
    { wrapper: ClientStores },
  );
  await press('开始优化');
  const preview = within(await screen.findByRole('dialog', { name: '用企业档案优化配置' }));
  const profile = preview.getByRole('textbox', { name: '触达池画像' });
  await user.clear(profile);
  await user.type(profile, '只要德国的连锁零售商');
  await user.type(preview.getByRole('textbox', { name: '助手名称' }), ' 2');
  await user.click(preview.getByRole('button', { name: '关闭弹窗' }));
  await press('继续编辑');
  await press('应用优化配置');
  await screen.findByText('已写入表单，请检查后点击「保存配置」');
  expect(screen.getByDisplayValue('只要德国的连锁零售商')).toBeTruthy();

  await press('保存配置');
  await waitFor(() =>
    expect(service.sent(`PUT /agents/${LUNA}`)).toMatchObject([
      {
        name: 'Luna 2',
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

test("a draft's mails replace the user's templates until he changes back to these", async () => {
  const luna = service.world.get(agents).find(({ id }) => id === LUNA)!;
  const steps = [{ id: 'own', source_template: 'Subject: Old\n\nDear' }];
  luna.prompt_slots = deepPatch(luna.prompt_slots, {
    email: { email_designer: { authoring_mode: 'template', steps } },
  });
  render(<OutreachConfigSidebar open agentId={LUNA} onClose={() => {}} containerWidth={1400} overlay />, {
    wrapper: ClientStores,
  });
  await user.type(await screen.findByRole('textbox', { name: '邮件主题' }), ' offer');
  await press('开始优化');
  await press('应用优化配置');
  await press('保存配置');
  await waitFor(() =>
    expect(service.sent(`PUT /agents/${LUNA}`)).toMatchObject([
      { prompt_slots: { email: { email_designer: { authoring_mode: 'points' } } } },
    ]),
  );
  await user.click(screen.getByRole('radio', { name: /^固定邮件模板/ }));
  expect(screen.getByDisplayValue('Old offer')).toBeTruthy();
  expect(screen.getAllByRole('tab')).toHaveLength(1);
});

test('pasting a column of company types adds one entry for each', async () => {
  const onChange = vi.fn();
  const settings = { ...readFormSettings(mergeOutreachPromptSlots({})), company_types: ['零售商'] };
  render(<TargetingFields settings={settings} names={['company_types']} onChange={onChange} />);
  await user.click(screen.getByRole('textbox'));
  await user.paste('进口商\r\n零售商\r\n批发商\r\n');
  expect(onChange.mock.calls).toEqual([[{ company_types: ['零售商', '进口商', '批发商'] }]]);
});

const wait = (seconds: number) => act(() => void vi.advanceTimersByTime(seconds * 1000));

test('prevents closing the page while a draft is generated, and counts the seconds', () => {
  vi.useFakeTimers();
  const { unmount } = render(<OutreachKbOptimizeOverlay onCancel={() => {}} />);
  wait(29);
  expect([canClosePage(), screen.queryByText(/^网络较慢/)]).toEqual([false, null]);
  wait(1);
  expect(screen.getByText('已等待 30 秒')).toBeTruthy();
  expect(screen.getByText(/^网络较慢/)).toBeTruthy();
  unmount();
  expect(canClosePage()).toBe(true);
});
