import { render, screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import { SILENT_NOTIFICATION } from '@/agents/model/schedule';
import { desktopToastConfig, ToastComponent } from '@/platform/toast';
import { ClientStores } from '@/testing/client-stores';
import { agents } from '../../../../../service/agents/seed';
import { addToPool } from '../../../../../service/outreach/pool/members';
import { companiesOf } from '../../../../../service/prospects/seed';
import { testService } from '../../../../../service/testing';
import { toCount } from '../../calls/channel-roadmap';
import { mergeOutreachPromptSlots } from '../../model/default-form';
import type { OutreachScheduleSlot } from '../../model/form';
import { OutreachChannelsAccountsSection } from './OutreachChannelsAccountsSection';
import { OutreachExecutionSection } from './OutreachExecutionSection';
import { OutreachProspectListSection } from './OutreachProspectListSection';
import { OutreachProspectPreviewModal } from './OutreachProspectPreviewModal';
import { OutreachTargetingSection } from './OutreachTargetingSection';
import { formatAddedMessage, formatSeaGroupTitle } from './prospects/added-message';
import { OutreachSeaGroupAddProspectsModal } from './prospects/OutreachSeaGroupAddProspectsModal';
import { collectCompanyTypeOptions } from './targeting/company-types';

const service = testService({ as: 'complete' });
const user = userEvent.setup();
const nothing = () => undefined;
const { schedule, prospect } = mergeOutreachPromptSlots({});
beforeEach(() => void vi.spyOn(console, 'error').mockReturnValue());

test('reports working hours at each key press, and toggled workdays', async () => {
  const updates: Partial<OutreachScheduleSlot>[] = [];
  function Form() {
    const [current, setCurrent] = useState(schedule);
    return (
      <OutreachExecutionSection
        schedule={current}
        settings={{ notification: SILENT_NOTIFICATION }}
        onUpdateSettings={nothing}
        onUpdateSchedule={(change) => {
          updates.push(change);
          setCurrent({ ...current, ...change });
        }}
      />
    );
  }
  render(<Form />, { wrapper: ClientStores });
  const hours = screen.getByRole<HTMLInputElement>('textbox', { name: '工作时长' });
  await user.clear(hours);
  await user.type(hours, '1.5');
  expect(hours.value).toBe('1.5');
  const SHORTEST = '09:00-09:30';
  expect(updates.map(({ work_hours }) => work_hours)).toEqual([
    SHORTEST,
    '09:00-10:00',
    '09:00-10:00',
    '09:00-10:30',
  ]);
  await user.click(screen.getByRole('button', { name: '周三' }));
  await user.click(screen.getByRole('button', { name: '周日' }));
  expect(updates.at(-1)).toEqual({ workdays: [1, 2, 4, 5, 0] });
});

test('users can urge for an upcoming channel, also in a read-only form', async () => {
  service.faults.add({ path: '/outreach/channel-roadmap', status: 500, times: 2 });
  const toggle = vi.fn<() => void>();
  render(
    <>
      <OutreachChannelsAccountsSection
        readOnly
        selectedChannels={['email']}
        linkedinOptions={[]}
        emailOptions={[]}
        linkedinAccountId={null}
        emailAccountId={null}
        onToggleChannel={toggle}
        onChangeLinkedinAccount={nothing}
        onChangeEmailAccount={nothing}
      />
      <ToastComponent config={desktopToastConfig} />
    </>,
    { wrapper: ClientStores },
  );
  await user.click(screen.getByRole('button', { name: '邮件触达' }));
  expect(toggle).not.toHaveBeenCalled();
  const linkedIn = screen.getByRole('button', { name: /^LinkedIn/ });
  await user.click(linkedIn);
  await screen.findByText('渠道进度加载失败，请稍后重试');
  await user.click(linkedIn);
  const dialog = within(await screen.findByRole('dialog'));
  await user.type(dialog.getByRole('textbox'), '  ');
  await user.click(dialog.getByText('🚀 催一下开发小哥加速'));
  await dialog.findByText('你是第 1265 名催促者');
  expect(service.sent('POST /outreach/channel-roadmap/urge')).toEqual([{ channel: 'linkedin' }]);
});

test.each([
  [42.7, 42],
  ['42.7', 42],
  [-5, 0],
  [undefined, 0],
])('parses the count %s as %i', (value, count) => expect(toCount(value)).toBe(count));

test('a signal opens the dialog once, as soon as a group is selected; another group can be chosen in it', async () => {
  const onMembersChanged = vi.fn<() => Promise<void>>(() => Promise.resolve());
  const groups = [
    { id: 1, name: '默认公海' },
    { id: 2, name: '欧洲' },
  ];
  const section = (signal: number, selected: number[]) => (
    <OutreachProspectListSection
      seaGroups={groups}
      seaGroupsLoading={false}
      selectedSeaGroupIds={selected}
      prospectTotal={null}
      selectedSeaGroupTotal={null}
      addProspectsSignal={signal}
      onToggleSeaGroup={nothing}
      onManageSeaGroups={nothing}
      onSeaGroupMembersChanged={onMembersChanged}
    />
  );
  const { rerender } = render(section(1, []), { wrapper: ClientStores });
  expect(screen.queryByRole('dialog')).toBeNull();
  rerender(section(1, [1]));
  const dialog = within(await screen.findByRole('dialog', { name: '添加到默认公海' }));
  await user.click(dialog.getByRole('button', { name: '欧洲' }));
  expect(screen.getByRole('dialog', { name: '添加到欧洲公海' })).toBeTruthy();
  const [, first] = await dialog.findAllByRole('checkbox');
  await user.click(first!);
  await user.click(dialog.getByRole('button', { name: '确认加入（1）' }));
  await waitFor(() => expect(onMembersChanged).toHaveBeenCalledOnce());
  rerender(section(1, [2]));
  expect(screen.queryByRole('dialog')).toBeNull();
  expect(service.sent('POST /prospect/sea-groups/2/members')).toHaveLength(1);
});

test('shows that the companies to add could not be loaded', async () => {
  const endFault = service.faults.add({ path: '/prospect/companies', status: 500 });
  render(
    <OutreachSeaGroupAddProspectsModal
      visible
      seaGroups={[{ id: 2, name: '欧洲' }]}
      initialSeaGroupId={2}
      onClose={nothing}
    />,
    { wrapper: ClientStores },
  );
  await screen.findByText('潜客加载失败');
  endFault();
  await user.click(screen.getByRole('button', { name: '重试' }));
  expect((await screen.findAllByRole('checkbox')).length).toBeGreaterThan(1);
});

test("does not say that a colleague's pool is empty", async () => {
  service.signIn('admin');
  const nico = service.world.get(agents).find(({ id }) => id === 32)!;
  addToPool(service.world, nico, companiesOf(service.world, nico.user_id)[0]!);
  render(<OutreachProspectPreviewModal title="Nico" agentId={32} onClose={nothing} />, {
    wrapper: ClientStores,
  });
  expect(await screen.findByText(/属于同事/)).toBeTruthy();
});

test('formats the result of adding companies to a group', () => {
  expect(['默认公海', ' 欧洲 '].map(formatSeaGroupTitle)).toEqual(['默认公海', '欧洲公海']);
  const changes = [
    { added: 0, skipped: 3 },
    { added: 2, skipped: 1 },
    { added: 5, skipped: 0 },
  ];
  expect(changes.map((change) => formatAddedMessage('欧洲', change))).toEqual([
    ['选中的潜客均已在「欧洲」', 'warning'],
    ['已添加到「欧洲」：新增 2 个，跳过 1 个', 'success'],
    ['已将 5 个潜客添加到「欧洲」', 'success'],
  ]);
});

test('offers each company type once, without longer names for the same type', () => {
  const types = ['Importer/Distributor', 'importer', 'LED importer；Wholesaler', 'A', 'Agent', null];
  const options = collectCompanyTypeOptions(types.map((prospect_type, id) => ({ id, prospect_type })));
  expect(options.map(({ value }) => value)).toEqual(['A', 'Agent', 'Distributor', 'Importer', 'Wholesaler']);
});

test('shows selected countries that the group lacks; reads the digits of the capacity, from 1 to 200', async () => {
  const onCapacityChange = vi.fn<(count: number | null) => void>();
  render(
    <OutreachTargetingSection
      targeting={{ ...prospect.targeting, mode: 'fixed', countries: ['br'] }}
      poolCapacity={null}
      targetProfileDescription=""
      seaGroupTotal={null}
      poolTotal={null}
      seaGroupId={1}
      onUpdateTargeting={nothing}
      onPoolCapacityChange={onCapacityChange}
      onUpdateProspect={nothing}
    />,
    { wrapper: ClientStores },
  );
  expect(screen.getByText('巴西')).toBeTruthy();
  const field = screen.getByRole('textbox', { name: '最大同时触达数' });
  await user.click(field);
  for (const text of ['0', '250', '1e3']) await user.paste(text);
  expect(onCapacityChange.mock.calls).toEqual([[1], [200], [13]]);
});
