import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, test } from 'vitest';
import { ClientStores } from '@/testing/client-stores';
import { ACCOUNTS } from '../../../../../service/account/seed';
import { companies, prospectTags } from '../../../../../service/prospects/seed';
import { testService } from '../../../../../service/testing';
import { OutreachTakeoverDialog } from './OutreachTakeoverDialog';

const service = testService({ as: 'admin' });

test("an administrator is offered the tags of a company's owner, not his own", async () => {
  const { quota: owner, admin } = ACCOUNTS;
  const tags = service.world.get(prospectTags);
  const [sample] = tags;
  tags.push({ ...sample!, id: 901, name: '我的标签', user_id: admin.user_id });
  tags.push({ ...sample!, id: 902, name: '同事的标签', user_id: owner.user_id });
  const { id } = service.world.get(companies).find(({ user_id }) => user_id === owner.user_id)!;
  render(
    <OutreachTakeoverDialog
      members={[{ company_basic_id: id }]}
      isBatch={false}
      busy={false}
      onClose={() => undefined}
      onConfirm={async () => true}
    />,
    { wrapper: ClientStores },
  );
  await userEvent.click(await screen.findByText('附加标签（可选）'));
  expect(await screen.findByRole('option', { name: '同事的标签' })).toBeTruthy();
  expect(screen.queryByRole('option', { name: '我的标签' })).toBeNull();
});
