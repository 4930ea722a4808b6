import { render, screen, waitFor } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { patchAgentSchedule } from '@/agents/calls/agents';
import { EMPTY_SCHEDULE_FORM } from '@/agents/model/schedule';
import { ClientStores } from '@/testing/client-stores';
import { press, user } from '@/testing/user';
import { testService } from '../../../../service/testing';
import { AudienceAutoRunModal } from './AudienceAutoRunModal';
import { ConditionSheet } from './ConditionSheet';

/** As on a phone that shows notifications. */
vi.mock(import('@/agents/calls/push-preferences'), async (load) => ({
  ...(await load()),
  hasResultNotices: async () => true,
}));
const service = testService({ as: 'complete' });
const ignore = vi.fn<() => void>();
const agent = { id: 8, name: '北美户外渠道', prompt_slots: {} };

test.each([
  {
    button: '保存并开启',
    opensTurnedOn: true,
    dialog: <AudienceAutoRunModal agent={agent} onClose={ignore} onSaved={ignore} />,
  },
  {
    button: '保存',
    opensTurnedOn: false,
    dialog: (
      <ConditionSheet
        visible
        agent={agent}
        onClose={ignore}
        onSave={async () => true}
        onRun={ignore}
        onClone={ignore}
      />
    ),
  },
])(
  '"$button" accepts a phone as the only notification channel',
  async ({ button, opensTurnedOn, dialog }) => {
    await patchAgentSchedule(8, { enabled: false, notification: EMPTY_SCHEDULE_FORM.notification });
    render(dialog, { wrapper: ClientStores });
    const toggle = await screen.findByRole('switch', { name: '自动运行' });
    if (!opensTurnedOn) await user.click(toggle);
    await press(button);
    await waitFor(() =>
      expect(service.sent('PATCH /agents/8/schedule').at(-1)).toMatchObject({ enabled: true }),
    );
  },
);
