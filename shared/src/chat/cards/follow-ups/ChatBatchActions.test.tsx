import { render, screen } from '@testing-library/react';
import { expect, test } from 'vitest';
import { ClientStores } from '@/testing/client-stores';
import { ACCOUNTS } from '../../../../../service/account/seed';
import { companiesOf } from '../../../../../service/prospects/seed';
import { testService } from '../../../../../service/testing';
import { ChatBatchActions } from './ChatBatchActions';

const service = testService({ as: 'complete' });

test('counts only companies that are not in the recycle bin', async () => {
  const [deleted, ...companies] = companiesOf(service.world, ACCOUNTS.complete.user_id)
    .filter(({ deleted_at }) => !deleted_at)
    .slice(0, 3);
  const found = JSON.stringify({ type: 'batch_companies', companies: [deleted, ...companies] });
  deleted!.deleted_at = service.world.time();
  const message = companies.map(({ display_name }) => display_name).join('、') + deleted!.display_name;
  render(
    <ChatBatchActions message={{ id: 1, type: 'SYSTEM', chat_id: 101, actions: [found], message }} enabled />,
    { wrapper: ClientStores },
  );
  expect(await screen.findByRole('button', { name: '给这 2 家写开发信' })).toBeTruthy();
});
