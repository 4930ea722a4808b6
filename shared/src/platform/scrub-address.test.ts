import { expect, test } from 'vitest';
import { scrubAddresses } from './scrub-address';

test.each([
  ['app://client/index.html#/chat?id=7', 'app://client/index.html'],
  ['https://x.example/back?code=a1&lang=zh&state=s2', 'https://x.example/back?code=&lang=zh&state='],
  ['https://x.example/?handoff=h1&page=2#/chat', 'https://x.example/?handoff=&page=2'],
  ['left https://x.example/#access_token=t&refresh_token=r, then', 'left https://x.example/ then'],
  ['go?next=https%3A%2F%2Fx%3Fcode%3Dabc%26lang%3Dzh', 'go?next=https%3A%2F%2Fx%3Fcode%3D%26lang%3Dzh'],
  ['at run (app://client/a.js:3:14), status code=500', 'at run (app://client/a.js:3:14), status code=500'],
])('%s', (text, scrubbed) => {
  expect(scrubAddresses(text)).toBe(scrubbed);
});

test('JSON stays valid, also if an address is followed by an escape sequence', () => {
  const report = {
    url: '/#/login?code=1',
    query_string: 'code=9&page=2',
    note: 'a "https://x/?state=1" b\n',
  };
  expect(JSON.parse(scrubAddresses(JSON.stringify(report)))).toEqual({
    url: '/',
    query_string: 'code=&page=2',
    note: 'a "https://x/?state=" b\n',
  });
});
