import { render, screen, waitFor, within } from '@testing-library/react';
import { useState } from 'react';
import { expect, test, vi } from 'vitest';
import { ToastComponent } from '@/platform/toast';
import { ClientStores } from '@/testing/client-stores';
import { press, user } from '@/testing/user';
import { ACCOUNTS } from '../../../../../service/account/seed';
import { poolOf } from '../../../../../service/outreach/pool/members';
import { companiesOf } from '../../../../../service/prospects/seed';
import { testService } from '../../../../../service/testing';
import { EXAMPLE_MEMBERS } from '../example-members';
import { EMPTY_OUTREACH_POOL_FILTER, type OutreachPoolFilter } from '../model/pool-filter';
import { OutreachPoolAddProspectsModal } from './OutreachPoolAddProspectsModal';
import { OutreachPoolFilterModal } from './OutreachPoolFilterModal';

const service = testService({ as: 'complete' });

function Board({ first }: { first: Partial<OutreachPoolFilter> }) {
  const [filter, setFilter] = useState({ ...EMPTY_OUTREACH_POOL_FILTER, ...first });
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <button type="button" onClick={() => setOpen(true)}>
        筛选
      </button>
      <output>{JSON.stringify(filter)}</output>
      {isOpen ? (
        <OutreachPoolFilterModal
          onClose={() => setOpen(false)}
          initialCriteria={filter}
          onApply={setFilter}
          filterOptionMembers={Object.values(EXAMPLE_MEMBERS)}
          availableTags={[]}
          resultCount={0}
        />
      ) : null}
    </>
  );
}
const appliedFilter = () =>
  JSON.parse(document.querySelector('output')?.textContent ?? '') as OutreachPoolFilter;

test('applies the filter on "完成" and discards changes otherwise', async () => {
  render(<Board first={{ poolStatuses: ['paused'], countryCodes: ['jp'] }} />);
  await press('筛选');
  expect(screen.getByText('已筛出 0 条')).toBeTruthy();
  // No company on the board is from there any more.
  expect(screen.getByText('日本')).toBeTruthy();
  await press('人工接管');
  expect(screen.getByText('有改动，点完成后重新筛选')).toBeTruthy();
  await press('关闭弹窗');
  expect(appliedFilter().adviceStates).toEqual([]);

  await press('筛选');
  await press('已选 2 项条件');
  await press('人工接管');
  await user.type(screen.getByPlaceholderText(/核心产业/), 'LED');
  expect(screen.getAllByRole('listitem').map((item) => item.textContent)).toEqual([
    '触达池状态',
    '触达建议',
    '核心产业',
    '国家/地区',
  ]);
  await press('完成');
  expect(appliedFilter()).toMatchObject({
    poolStatuses: ['paused'],
    adviceStates: ['handoff'],
    industryKeyword: 'LED',
  });

  await press('筛选');
  await press('清空筛选条件');
  expect(appliedFilter()).toEqual(EMPTY_OUTREACH_POOL_FILTER);
});

test('adds and starts companies; removes and reports those that fail to start', async () => {
  const [onClose, onEnrolled] = [vi.fn(), vi.fn()];
  render(
    <>
      <OutreachPoolAddProspectsModal agentId={21} onClose={onClose} onEnrolled={onEnrolled} />
      <ToastComponent />
    </>,
    { wrapper: ClientStores },
  );
  const dialog = within(await screen.findByRole('dialog', { name: '添加到触达池' }));
  await dialog.findByText(/^可加入 \d+ 家 · 已加入触达池的潜客不显示$/);
  const confirm = dialog.getByRole('button', { name: '确认加入并启动' });
  expect(confirm.ariaDisabled).toBe('true');
  const reachable = companiesOf(service.world, ACCOUNTS.complete.user_id).filter(({ key_contact }) =>
    key_contact.some(({ email }) => email),
  );
  const picks = (await dialog.findAllByRole('checkbox', { name: /^选择 / })).flatMap((box) => {
    const company = reachable.find(({ display_name }) => `选择 ${display_name}` === box.ariaLabel);
    return company ? [{ box, company }] : [];
  });
  const [first, second] = picks;
  if (!first || !second) throw new Error('the service has no companies to pick');
  // Its mails have bounced since.
  for (const contact of second.company.key_contact) contact.email_status = 'invalid';
  await user.click(first.box);
  await user.click(second.box);
  await waitFor(() => expect(confirm.textContent).toBe('确认加入并启动（2）'));
  await user.click(confirm);
  await waitFor(() => expect(onEnrolled).toHaveBeenCalledOnce());
  expect(onClose).toHaveBeenCalledOnce();
  expect(await screen.findByText(/^部分启动成功（1\/2）.*启动失败的公司已移出触达池/)).toBeTruthy();
  const members = poolOf(service.world, 21).map(({ company_basic_id }) => company_basic_id);
  expect(members).toContain(first.company.id);
  expect(members).not.toContain(second.company.id);
});
