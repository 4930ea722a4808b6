import { render, renderHook, screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, test } from 'vitest';
import { useProspectPick } from '@/bgcheck/page/use-prospect-pick';
import { useScopeCompanies } from '@/outreach/workbench/quick-start/use-scope-companies';
import { ClientStores } from '@/testing/client-stores';
import { ACCOUNTS } from '../../../../service/account/seed';
import { testService } from '../../../../service/testing';
import type { ProspectCompany } from '../data/company';
import { useCustomerContext } from '../store/store';
import { useActiveCompanies } from '../store/use-company';
import { CompanyDialogsProvider, useCompanyDialogs } from './CompanyDialogsProvider';

testService({ as: 'admin' });
const user = userEvent.setup();

function DialogButtons({ owner }: { owner: string }) {
  const company = useCustomerContext(({ companies }) =>
    companies.find(({ user_id, key_contact }) => user_id === owner && key_contact?.length),
  );
  const { openTags, openGroup } = useCompanyDialogs();
  if (!company) return null;
  return (
    <>
      <button onClick={() => openTags(company)}>tags</button>
      <button onClick={() => openGroup(company)}>group</button>
    </>
  );
}

test.each([
  ['own', ACCOUNTS.admin.user_id, ['默认分组', 'Iris'], true],
  ["a colleague's", ACCOUNTS.quota.user_id, ['Nico'], false],
] as const)(
  'offers an administrator only the permitted groups and tags for %s company',
  async (_, owner, groupNames, mayCreateTags) => {
    render(
      <CompanyDialogsProvider>
        <DialogButtons owner={owner} />
      </CompanyDialogsProvider>,
      { wrapper: ClientStores },
    );
    await user.click(await screen.findByText('group'));
    const dialog = within(await screen.findByRole('dialog'));
    await dialog.findByText(groupNames.at(-1)!);
    const rows = dialog.getAllByRole('button').map((row) => row.textContent);
    expect(rows.filter(Boolean)).toEqual(groupNames);
    await user.keyboard('{Escape}');
    await user.click(screen.getByText('tags'));
    await screen.findByText('标记为');
    expect(!!screen.queryByText('创建新标签')).toBe(mayCreateTags);
  },
);

const owners = (companies: readonly ProspectCompany[]) => [...new Set(companies.map((one) => one.user_id))];
test.each([
  ['checks', () => useProspectPick(true).list.companies],
  ['a new assistant', () => useScopeCompanies([], '').matches],
])('an administrator selects only own companies for %s', async (_, usePicker) => {
  const { result } = renderHook(() => ({ offered: usePicker(), all: useActiveCompanies() }), {
    wrapper: ClientStores,
  });
  await waitFor(() => expect(owners(result.current.all).length).toBeGreaterThan(1));
  expect(owners(result.current.offered)).toEqual([ACCOUNTS.admin.user_id]);
});
