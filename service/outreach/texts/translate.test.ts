import { expect, test } from 'vitest';
import { ACCOUNTS } from '../../account/seed';
import { createService } from '../../core/service';
import { LAMPS } from '../../trade/trade';
import { mails } from '../mails/mails';
import { members } from '../pool/members';
import { namesFor } from './names';
import { plainText } from './plain-text';
import { writeReply } from './replies';
import { translateMail } from './sentences';

const { world } = createService();
const names = namesFor(world, ACCOUNTS.complete.user_id);

test('everything that the service writes has a Chinese translation', () => {
  const texts = [
    ...world
      .get(members)
      .flatMap(({ plan }) => plan?.steps ?? [])
      .flatMap(({ subject, full_text }) => [subject, plainText(full_text)]),
    ...Array.from({ length: 12 }, (_, number) => writeReply(number, 'Anna Weber', LAMPS.goods[0]).text),
    ...world.get(mails).flatMap((mail) => mail.replies.map(({ text }) => text)),
  ];
  const lines = texts.flatMap((text) => translateMail(text, names).split('\n'));
  expect([...new Set(lines.filter((line) => line.includes('不翻译')))]).toEqual([]);
});

test.each([
  ['Re: Quick question about LED luminaires', '回复：关于灯具的一个小问题'],
  ['Hello, = My dog says hi!', 'Hello, = My dog says hi!（本地演示不翻译这一句）'],
  ['Best regards,\nLin Zhiyuan\n+86 574 555 0100', '此致\nLin Zhiyuan\n+86 574 555 0100'],
])('translates %j sentence by sentence', (text, expected) =>
  expect(translateMail(text, names)).toBe(expected),
);
