import { expect, test } from 'vitest';
import { formatEmailSourceTemplate, parseEmailSourceTemplate, storedSourceTemplate } from './source-template';

test.each([
  ['Hi', '', 'Subject: Hi', { subject: 'Hi', body: '' }],
  ['', ' text ', 'text', { subject: '', body: 'text' }],
  ['Hi', '<p>a</p>\nb', 'Subject: Hi\n\n<p>a</p>\nb', { subject: 'Hi', body: '<p>a</p>\nb' }],
  ['', '', '', { subject: '', body: '' }],
])('formats and parses subject "%s" and text "%s"', (subject, body, text, parts) => {
  expect(formatEmailSourceTemplate(subject, body)).toBe(text);
  expect(parseEmailSourceTemplate(text)).toEqual(parts);
});

test('parses CRLF line ends and an upper-case "SUBJECT:"', () => {
  expect(parseEmailSourceTemplate('\n\nSUBJECT:Hi\r\n\r\n\r\nBody\r\n')).toEqual({
    subject: 'Hi',
    body: 'Body',
  });
});

test('stores a template without empty lines around it, but with the space that the user has just typed', () => {
  expect(storedSourceTemplate('\n\n  Subject: Hi \n')).toBe('Subject: Hi ');
  expect(storedSourceTemplate(' \n ')).toBeUndefined();
});
