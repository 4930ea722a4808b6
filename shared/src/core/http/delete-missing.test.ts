import { expect, test } from 'vitest';
import { deleteAgent } from '@/agents/calls/agents';
import { deleteEmailAccount } from '@/mailbox/api';
import { disconnectOutreachEmailAccount } from '@/outreach/calls/accounts';
import { deleteProspectTag } from '@/prospects/data/calls/tags';
import { deleteSharingGroup } from '@/team/sharing/api';
import { testService } from '../../../../service/testing';

testService({ as: 'complete' });

test.each([
  deleteAgent,
  deleteEmailAccount,
  disconnectOutreachEmailAccount,
  deleteProspectTag,
  deleteSharingGroup,
])('deleting a record that another window has deleted succeeds: %o', async (remove) =>
  expect(await remove(987_654)).toMatchObject({ status: 204 }),
);
