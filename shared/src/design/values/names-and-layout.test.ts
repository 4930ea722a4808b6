import { expect, it } from 'vitest';
import {
  isOutreachAvatarId,
  resolveAgentAvatarBackgroundKey,
  resolveAgentAvatarInitial,
} from './agent-avatar';
import { rightPanelWidths } from './chat-layout';
import { getFirstCharacter } from './first-character';

it.each([
  [' alice', 'A', 'A'],
  ['王芳', '王', '王'],
  ['élodie', 'é', 'é'],
  ['e\u0301lodie', 'e\u0301', 'E'],
  ['🇨🇳 中国', '🇨🇳', '🇨'],
  ['  ', '', ''],
  [undefined, '', ''],
])('%j begins with %j for people and %j for agents', (name, person, agent) => {
  expect(getFirstCharacter(name)).toBe(person);
  expect(resolveAgentAvatarInitial(name)).toBe(agent);
});

it.each([
  [' 🚀 ', 'BRAND_10'],
  ['\u2709', 'ALI_10'],
  ['\u2709\uFE0F', 'ALI_10'],
  ['🦊', 'ALI_10'],
])('%s has the background %s', (emoji, color) => expect(resolveAgentAvatarBackgroundKey(emoji)).toBe(color));

it('recognizes avatar ids', () => {
  const ids = [' outreach_avatar_16 ', 'outreach_avatar_mimi', 'outreach_avatar_17', null];
  expect(ids.map(isOutreachAvatarId)).toEqual([true, true, false, false]);
});

it.each([
  [1000, { first: 350, min: 320, max: 450 }],
  [2000, { first: 520, min: 320, max: 520 }],
  [700, { first: 320, min: 260, max: 315 }],
])('panel widths in a window of %i px', (width, widths) => {
  const { first, min, max } = rightPanelWidths(width);
  expect({ first, min, max: Math.round(max) }).toEqual(widths);
});
