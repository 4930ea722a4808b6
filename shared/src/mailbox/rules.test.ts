import { validateEmail } from '@/design/values/email-address';
import { expect, it } from 'vitest';
import { kindOf, sizeLabel, typeLabel } from './attachment';
import { bodyOf } from './body';
import { decodeImapUtf7 } from './folder-names';
import { mergePage } from './merge-page';
import { checkNewAccount } from './new-account';
import { findEmbeddedPictures } from './embedded-pictures';
import { senderInList, senderOf } from './sender';

it.each([
  ['INBOX', '收件箱'],
  ['Inbox', 'Inbox'],
  ['&XfJT0ZAB-', '已发送'],
  ['&WQdO,Q-', '备份'],
  ['INBOX/&XfKL+w-', 'INBOX/已读'],
  ['Sent &- Archive', 'Sent & Archive'],
  ['&2D3eAA-', '😀'],
  ['a &Xf- &é- b', 'a &Xf- &é- b'],
])('decodes the folder %s as %s', (name, shown) => expect(decodeImapUtf7(name)).toBe(shown));

it.each([
  ['"Anna Kowalska" <anna@acme.com>', 'Anna Kowalska', { name: 'Anna Kowalska', address: 'anna@acme.com' }],
  ['anna@acme.com', 'anna@acme.com', { name: 'anna@acme.com', address: 'anna@acme.com' }],
  ['Anna <a@b.c> (home)', 'Anna <a@b.c> (home)', { name: 'Anna', address: 'a@b.c' }],
  [
    '"John <john@buyer.com>" <eve@x.com>',
    'John <john@buyer.com>',
    { name: 'John <john@buyer.com>', address: 'eve@x.com' },
  ],
  ['"" <info@acme.com>', 'info@acme.com', { name: 'info@acme.com', address: 'info@acme.com' }],
  ['', 'sent@by.it', { name: '未知', address: '' }],
])('shows "%s" as %s', (from, inList, open) => {
  expect(senderInList(from, 'sent@by.it')).toBe(inList);
  expect(senderOf(from)).toEqual(open);
});

const text = (body_text: string) => bodyOf({ body_html: ' ', body_text });
it('detects HTML sent as text, and keeps addresses in angle brackets', () => {
  for (const plain of ['a < b', 'Anna <anna@acme.com> wrote:\n> <https://acme.com>', '<a@b.c>'])
    expect(text(plain)).toEqual({ text: plain });
  for (const html of ['<p>Hi</p>', 'a<br>b', '< p', '<approx', '<!DOCTYPE html>'])
    expect(text(html)).toEqual({ html });
  expect(text('Anna <anna@acme.com><br>')).toEqual({ html: 'Anna &lt;anna@acme.com&gt;<br>' });
  expect(bodyOf({ body_html: '<b>x</b>', body_text: 'x' })).toEqual({ html: '<b>x</b>' });
  expect(text(' \n')).toBeNull();
});

it.each([
  [0, '0 B'],
  [500, '500 B'],
  [1024, '1 KB'],
  [1536, '1.5 KB'],
  [1_234_567, '1.18 MB'],
  [1024 ** 4, '1024 GB'],
  [-1, ''],
  [null, ''],
])('formats %j bytes as "%s"', (size, label) => expect(sizeLabel(size)).toBe(label));

it.each([
  ['notes.md', '', 'MD', 'text'],
  ['scan.PDF', '', 'PDF', 'pdf'],
  ['scan.pdf', 'image/png', 'PDF', 'picture'],
  ['', 'application/pdf', '', 'pdf'],
  ['LICENSE', '', '', 'other'],
])('detects %s of type "%s" as %s: %s', (filename, content_type, label, kind) => {
  expect(typeLabel(filename)).toBe(label);
  expect(kindOf({ filename, content_type })).toBe(kind);
});

it.each([
  [
    'Outlook',
    ['image002.png@01DB', 'image001.png@01DB'],
    ['Offer.pdf', 'image001.png', 'image002.png'],
    [2, 1],
  ],
  ['Outlook, with an older mail', ['image001.png@01DB', 'image001.png@01C7'], ['image001.png'], [0]],
  ['Tencent', ['7AF0@3E.E1.png', '5C12@3E.E1.png'], ['5c12@3E.E1.png', '7AF0@3E.E1.png'], [1, 0]],
  [
    'Gmail, files',
    ['ii_1" alt="left &amp; right.jpg', 'ii_2" alt="Bad.jpg'],
    ['scan.jpg', 'Bad.jpg', 'left & right.jpg'],
    [2, 1],
  ],
  ['Gmail, pasted', ['ii_1" alt="image.png', 'ii_2" alt="image.png'], ['image.png', 'image.png'], [0, 1]],
  ['NetEase', ['1$a$Coremail', '2$b$Coremail'], ['InsertPic_1.jpg', 'a.odd', 'InsertPic_2.jpg'], [0, 2]],
  ['no names, one too many', ['ii_1', 'ii_2'], ['a.png', 'b.png', 'c.png'], []],
])('finds the attachments of embedded pictures: %s', (_, names, files, found) => {
  const html = names.map((name) => `<p><img width=9 src="cid:${name}"></p>`).join('');
  const pictures = findEmbeddedPictures(
    html,
    files.map((filename) => ({ filename, content_type: '' })),
  );
  expect(pictures.map(({ attachment }) => attachment)).toEqual(found);
});

const mails = (uids: number[]) => uids.map((uid) => ({ id: uid, uid }));
it.each([
  ['new mails above', [5, 4, 3], [7, 6, 5], 0, [7, 6, 5, 4, 3]],
  ['more than a page of new mails above', [5, 4], [9, 8], 0, [9, 8, 5, 4]],
  ['the next page of new mails', [9, 8, 5, 4], [7, 6], 2, [9, 8, 7, 6, 5, 4]],
  ['older mails below', [5, 4, 3], [3, 2, 1], 2, [5, 4, 3, 2, 1]],
  ['older mails after new ones have arrived', [9, 8, 7, 6], [8, 7], 3, [9, 8, 7, 6]],
])('merges a page into the known mails: %s', (_, known, page, offset, all) => {
  expect(mergePage(mails(known), mails(page), offset).map(({ uid }) => uid)).toEqual(all);
});

it('requires all fields and a dot in the domain of the address', () => {
  const wrong = ['a b@c.d', 'a@b', 'a@.d', 'a@b.', 'a@b@c.d', '@b.c'];
  expect(wrong.filter(validateEmail)).toEqual([]);
  const form = { provider: '1', address: 'a@b.c', code: 'x' };
  expect(checkNewAccount(form)).toBeNull();
  expect(checkNewAccount({ ...form, code: '' })).toBe('请填写所有必填项');
  expect(checkNewAccount({ ...form, address: 'a@b' })).toBe('请输入正确的邮箱格式');
});
