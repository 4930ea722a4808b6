import { beforeEach, expect, test, vi } from 'vitest';
import { createOnce } from '@/agents/calls/create-once';
import { rebuildKnowledgeBase } from '@/knowledge-base/api/client';
import { approvePlanApprovalCard } from '@/outreach/approval/approve';
import { testService } from '../../../../service/testing';
import { accountActions } from '../auth/account-actions';
import { sendChange } from '../http/change';
import type { AuthData } from './auth-data';
import { getGlobalAuthTokenStorage } from './global-token-store';

const service = testService();
const tokens = getGlobalAuthTokenStorage();
const sent = () => service.requests.filter(({ method }) => method !== 'GET').map(({ path }) => path);

/** Until a request has left the client. */
async function hasStarted() {
  const fetching = vi.spyOn(globalThis, 'fetch');
  await vi.waitFor(() => expect(fetching).toHaveBeenCalled());
  fetching.mockRestore();
}

/** The session of another user, who signs in later. */
let colleague: AuthData;
beforeEach(async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  service.signIn('admin');
  colleague = (await tokens.getAllAuthData()) as AuthData;
  service.signIn('complete');
});

const newAgent = {
  name: '新客群',
  agent_type: 'acquisition',
  description: '',
  avatar_url: '',
  prompt_slots: {},
} as const;
const plan = { agent_id: 21, company_basic_id: 9001, workflow_id: 'mission-1', kind: 'exit' };

test.each<[string, string, () => Promise<unknown>]>([
  ['the reading before a rebuild', 'GET /kb/status', () => rebuildKnowledgeBase('acme.example')],
  ['the reading before a creation', 'GET /agents', () => createOnce(newAgent, 'u-complete', 'form')],
  [
    'the reading before an approval',
    'GET /agents/:id/outreach-pool/members/:company',
    () => approvePlanApprovalCard(plan),
  ],
])('%s takes so long that another user signs in: nothing is sent in their name', async (_, route, act) => {
  for (const signOut of [() => tokens.clearAuthData(), async () => undefined]) {
    const release = service.hold(route);
    const action = act();
    await hasStarted();
    await signOut();
    await tokens.setAllAuthData(colleague);
    release();
    await action;
    expect(sent()).toEqual([]);
    service.signIn('complete');
  }
});

test('a change without a response is not sent again in the name of another user', async () => {
  const release = service.hold('DELETE /chats/:id');
  const deletion = sendChange('DELETE', '/chats/101', null, 'repeatable');
  await hasStarted();
  await tokens.setAllAuthData(colleague);
  service.faults.add({ path: '/chats/:id', cutAfter: 0 });
  release();
  expect(await deletion).toMatchObject({ status: 401 });
  await vi.waitFor(() => expect(sent()).toEqual(['/chats/101']));
  await sendChange('POST', '/feedbacks/product/shown', {}, 'bestEffort');
  expect(sent()).toEqual(['/chats/101', '/feedbacks/product/shown']);
});

test('a renewed token of the same user continues the session', async () => {
  const release = service.hold('GET /kb/status');
  const rebuild = rebuildKnowledgeBase('acme.example');
  await hasStarted();
  const session = (await tokens.getAllAuthData()) as AuthData;
  await tokens.setAllAuthData({ ...session, refreshToken: 'renewed' });
  release();
  expect(await rebuild).toMatchObject({ success: true });
});

test('an action whose code is still loading does not start for the next user', async () => {
  let finishLoading: ((actions: { run: () => void }) => void) | undefined;
  const run = vi.fn<() => void>();
  const loadActions = accountActions(
    () => new Promise<{ run: () => void }>((resolve) => (finishLoading = resolve)),
  );
  void loadActions().then((actions) => actions.run());
  await tokens.setAllAuthData(colleague);
  finishLoading?.({ run });
  await sendChange('POST', '/feedbacks/product/shown', {}, 'bestEffort');
  expect(run).not.toHaveBeenCalled();
  (await loadActions()).run();
  expect(run).toHaveBeenCalledOnce();
});
