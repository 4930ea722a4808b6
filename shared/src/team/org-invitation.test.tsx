import { render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, test, vi } from 'vitest';
import { OrganizationInvitation } from '@/shell/frame/OrganizationInvitation';
import { ClientStores } from '@/testing/client-stores';
import { startRouter } from '@/testing/start-router';
import { testService } from '../../../service/testing';
import './fill-slots';

const service = testService({ as: 'invited' });
const accept = async () => userEvent.click(await screen.findByText('接受'));

test('an invitation stays until the service has taken the answer', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  startRouter('/chat');
  render(<OrganizationInvitation />, { wrapper: ClientStores });
  service.faults.add({ path: '/organization/:org/user/invitation', times: 1 });
  await accept();
  await waitFor(() =>
    expect(service.asked.filter(({ path }) => path.endsWith('/invitation'))).toHaveLength(1),
  );
  await accept();
  await waitFor(() => expect(screen.queryByText('团队邀请')).toBeNull());
  expect(service.sent('POST /organization/501/user/invitation').at(-1)).toEqual({ action: 'accept' });
});
