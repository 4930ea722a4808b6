import { expect, it } from 'vitest';
import { isValidSelectedChatId } from './valid-chat-id';

it.each([
  [[12, '12', '-5', 'abc'], true],
  [[0, -3, Number.NaN, '0', '-1', ' new ', '', null, undefined], false],
])('validity of the selected chats %j: %s', (ids, valid) =>
  expect(ids.map(isValidSelectedChatId)).toEqual(ids.map(() => valid)),
);
