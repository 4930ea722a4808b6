import { expect, test } from 'vitest';
import { deleteAgent } from '@/agents/calls/agents';
import { deleteEmailAccount } from '@/mailbox/api';
import { disconnectOutreachEmailAccount } from '@/outreach/calls/accounts';
import { deleteProspectTag } from '@/prospects/data/calls/tags';
import { deleteSharingGroup } from '@/team/sharing/api';
import { testService } from '../../../../service/testing';

const service = testService({ as: 'complete' });

test.each([
  deleteAgent,
  deleteEmailAccount,
  disconnectOutreachEmailAccount,
  deleteProspectTag,
  deleteSharingGroup,
])('deleting a record that another window has deleted succeeds: %o', async (remove) =>
  expect(await remove(987_654)).toMatchObject({ status: 204 }),
);

test('deleting a tag fails if the refusal has status 200', async () => {
  service.faults.add({ path: '/prospect/tags/:id', body: { success: false, error: '标签正在使用' } });
  expect(await deleteProspectTag(1)).toMatchObject({ error: '标签正在使用' });
});
