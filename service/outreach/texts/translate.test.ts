import { expect, test } from 'vitest';
import { ACCOUNTS } from '../../account/seed';
import { createService } from '../../core/service';
import { goodsByName } from '../../trade/goods';
import { mails } from '../mails/mails';
import { members } from '../pool/members';
import { writeReply } from './replies';
import { namesFor, translateMail } from './translate';

const { world } = createService();
const names = namesFor(world, ACCOUNTS.complete.user_id);
const plain = (html: string) => html.replaceAll(/<br>|<\/p>/g, '\n').replaceAll(/<[^>]*>/g, '');

test('everything that the service writes has a Chinese translation', () => {
  const planned = world.get(members).flatMap(({ plan }) => plan?.steps ?? []);
  const replies = [
    ...Array.from({ length: 12 }, (_, number) => writeReply(number, 'Anna Weber', goodsByName('灯具')).text),
    ...world.get(mails).flatMap((mail) => mail.replies.map(({ text }) => text)),
  ];
  const texts = [...planned.flatMap(({ subject, full_text }) => [subject, plain(full_text)]), ...replies];
  const lines = texts.flatMap((text) => translateMail(text, names).split('\n'));
  expect(lines.filter((line) => line.includes('未翻译'))).toEqual([]);
  expect(new Set(replies.slice(0, 12)).size).toBe(12);
});

test.each([
  ['Re: I saw that Solar Co. Ltd buys LED luminaires.', '回复：我看到 Solar Co. Ltd 在采购灯具。'],
  ['Our minimum order is 1,000 m². My dog says hi!', '起订量 1,000 平方米。My dog says hi!（未翻译）'],
  ['Best regards,\nLin Zhiyuan\n+86 574 555 0100', '此致\nLin Zhiyuan\n+86 574 555 0100'],
])('translates %j sentence by sentence', (text, expected) =>
  expect(translateMail(text, names)).toBe(expected),
);
