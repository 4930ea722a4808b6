import { expect, test } from 'vitest';
import type { AcquisitionAgent } from '@/agents/model/record';
import { viewOf } from './view';

const agents: AcquisitionAgent[] = [
  { id: 7, name: '欧洲灯具买家' },
  { id: 8, name: '北美户外渠道' },
];
const hub = { agentId: null, isNew: false, copyFromId: null };
const usual = { isSignedIn: true, isEditing: false, isLoading: false, hasFailed: false, agents, route: hub };

test.each([
  ['guests never see an audience', { isSignedIn: false, route: { ...hub, agentId: 7 } }, 'guest'],
  ['an open form is shown first', { isEditing: true, route: { ...hub, agentId: 7 } }, 'editor'],
  [
    'an existing audience takes precedence over a new one',
    { route: { ...hub, agentId: 7, isNew: true } },
    'workspace',
  ],
  ['an unknown audience', { route: { ...hub, agentId: 99 } }, 'hub'],
  ['the first load', { isLoading: true, agents: [] }, 'loading'],
  ['a reload', { isLoading: true }, 'hub'],
  ['no audience exists', { agents: [] }, 'new'],
  ['unknown whether an audience exists', { agents: [], hasFailed: true }, 'failed'],
  ['a new audience', { route: { ...hub, isNew: true, copyFromId: 99 } }, 'new'],
])('%s', (_, more, name) => {
  expect(viewOf({ ...usual, ...more }).name).toBe(name);
});

test('a new audience can copy the conditions of another', () => {
  const view = viewOf({ ...usual, route: { agentId: null, isNew: true, copyFromId: 8 } });
  expect(view).toEqual({ name: 'new', copyFrom: agents[1] });
});
