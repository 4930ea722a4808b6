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
  ['guests see nothing of the address', { isSignedIn: false, route: { ...hub, agentId: 7 } }, 'guest'],
  ['an open form covers all', { isEditing: true, route: { ...hub, agentId: 7 } }, 'editor'],
  ['a known audience wins over a new one', { route: { ...hub, agentId: 7, isNew: true } }, 'workspace'],
  ['one that is not there', { route: { ...hub, agentId: 99 } }, 'hub'],
  ['the first reading', { isLoading: true, agents: [] }, 'loading'],
  ['another reading', { isLoading: true }, 'hub'],
  ['nobody has any', { agents: [] }, 'new'],
  ['nobody knows whether there is one', { agents: [], hasFailed: true }, 'failed'],
  ['asked for', { route: { ...hub, isNew: true, copyFromId: 99 } }, 'new'],
])('%s', (_, more, name) => {
  expect(viewOf({ ...usual, ...more }).name).toBe(name);
});

test('a new audience begins with the conditions of another', () => {
  const view = viewOf({ ...usual, route: { agentId: null, isNew: true, copyFromId: 8 } });
  expect(view).toEqual({ name: 'new', copyFrom: agents[1] });
});
