import { expect, it } from 'vitest';
import { createFormToUpdateRequest } from './agent-update-request';

it('trims texts before saving an agent', () =>
  expect(createFormToUpdateRequest({ name: ' 小澜 ', prompt_slots: 1 })).toEqual({
    name: '小澜',
    avatar_url: null,
    description: '',
    prompt_slots: 1,
  }));
