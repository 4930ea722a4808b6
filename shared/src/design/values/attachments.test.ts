/*
 * Checks how the name and type given by a file picker lead to an extension, a MIME type and a
 * decision whether the file may be attached. Further tables cover the texts for sizes and the
 * names of stored objects. In the first table the expected extension is also the input for the
 * MIME type and image checks.
 */
import { expect, it } from 'vitest';
import { CHAT_ATTACHMENT_ACCEPT, CHAT_ATTACHMENT_EXTENSIONS } from './attachment-extensions';
import {
  buildChatAttachmentObjectName,
  displayNameFromStorageKey,
  extensionFromNameOrUri,
  formatAttachmentSize,
  getAttachmentFileIcon,
  inferAttachmentExtension,
  isAllowedChatAttachmentAsset,
  isImageAttachment,
  normalizeAttachmentMimeType,
} from './attachments';

// The name or the type alone can be enough: "合同" gets its extension from the type, and `notes.xyz`
// is allowed for `text/plain` despite its unknown ending. The row with "constructor" and
// "toString" makes sure that names inherited by plain objects are not found in the tables.
it.each([
  ['photo.HEIC', 'image/heic', true, 'heic', 'image/heic', true],
  ['合同', 'text/rtf', true, 'rtf', 'text/rtf', false],
  ['data.csv', 'text/csv', false, 'csv', 'text/csv', false],
  ['a.png', 'image', true, 'png', 'image/png', true],
  ['a.png', 'application/octet-stream', true, 'png', 'image/png', true],
  ['notes.xyz', 'text/plain', true, 'xyz', 'text/plain', false],
  ['tool.exe', null, false, 'exe', 'application/octet-stream', false],
  ['constructor', 'toString', false, '', 'toString', false],
])('%s of type %s: allowed %s', (fileName, type, allowed, extension, mimeType, image) => {
  const asset = { fileName, type, uri: '' };
  expect(isAllowedChatAttachmentAsset(asset)).toBe(allowed);
  expect(inferAttachmentExtension(asset)).toBe(extension);
  expect(normalizeAttachmentMimeType(asset, extension)).toBe(mimeType);
  expect(isImageAttachment(mimeType, extension)).toBe(image);
});

it('lists all extensions for the file picker, in group order', () => {
  // 8 image, 16 document and 8 audio and video extensions.
  expect(CHAT_ATTACHMENT_EXTENSIONS).toHaveLength(32);
  expect(CHAT_ATTACHMENT_ACCEPT).toMatch(/^\.jpg,\.jpeg,\.png,.*,\.pdf,.*,\.txt,\.mp4,.*\.wav,\.aac$/);
});

// The query is cut off before the ending is looked for, so `b.txt` does not count.
it.each([
  ['report.PDF', 'pdf'],
  ['a.tar.gz', 'gz'],
  ['https://x.example/a.png?name=b.txt', 'png'],
  ['ends.', ''],
  ['none', ''],
])('the extension of %s is %j', (name, extension) => expect(extensionFromNameOrUri(name)).toBe(extension));

// The unit is chosen before rounding: one byte less than 1 MB is still in KB and rounds up to
// 1024KB. Values from 10 lose their decimals, MB is the largest unit, and an empty file shows as
// 1B.
it.each([
  [0, '1B'],
  [1023, '1023B'],
  [1536, '1.5KB'],
  [1290, '1.26KB'],
  [10240, '10KB'],
  [1024 ** 2 - 1, '1024KB'],
  [1.25 * 1024 ** 2, '1.25MB'],
  [5 * 1024 ** 3, '5120MB'],
  [-1, ''],
  [Number.NaN, ''],
  [undefined, ''],
])('%s bytes show as %j', (size, text) => expect(formatAttachmentSize(size)).toBe(text));

// The extension is lowercased and stripped to letters and digits, with "bin" if nothing remains.
// In the other direction, `folder/` has no text after its last slash, so the whole key is shown.
it('builds safe object names and readable display names', () => {
  expect(buildChatAttachmentObjectName('P D F!', 2, 17)).toMatch(/^chat-file-17-2-[a-z\d]{1,8}\.pdf$/);
  expect(buildChatAttachmentObjectName('', 0)).toMatch(/\.bin$/);
  expect([
    displayNameFromStorageKey('chat-image/u1/7/chat-image-1712345678901-2-ab12cd.PNG'),
    displayNameFromStorageKey('chat-file-1-0-x.pdf'),
    displayNameFromStorageKey('u1/1712345678901-3-k2j4-报价单.xlsx'),
    displayNameFromStorageKey('u1/报价单.xlsx'),
    displayNameFromStorageKey('folder/'),
  ]).toEqual(['image.png', 'file.pdf', '报价单.xlsx', '报价单.xlsx', 'folder/']);
  // `mp4` has no picture of its own and gets the default one.
  expect(['DOC', 'csv', 'mp4'].map(getAttachmentFileIcon)).toEqual([
    'file/docx.png',
    'file/csv.png',
    'file/md.png',
  ]);
});
