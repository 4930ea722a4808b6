import { expect, it } from 'vitest';
import { toUpdateRequest } from './agent-update-request';

it('trims texts before saving an agent', () =>
  expect(toUpdateRequest({ name: ' 小澜 ', prompt_slots: 1 })).toEqual({
    name: '小澜',
    avatar_url: null,
    description: '',
    prompt_slots: 1,
  }));
