import { expect, test, vi } from 'vitest';
import {
  decodeEntities,
  htmlToDisplayText,
  htmlToPlainText,
  isRichTextHtml,
  mailToText,
  sanitizeEmailHtml,
  sanitizeRichTextHtml,
  stripSelfTracking,
} from './index';

const purify = vi.hoisted(() => ({ fails: false }));
vi.mock('./mail-purifier', async (original) => {
  const real = await original<typeof import('./mail-purifier')>();
  return {
    ...real,
    purify: (html: string) => {
      if (purify.fails) throw new Error('broken');
      return real.purify(html);
    },
  };
});

const CLICK = 'https://t.acme.com/web/tracking/click/7';

test.each([
  [
    '<!DOCTYPE html>\n<HTML><head><title>T</title><style>p{}</style></head>\n<body class="x"> <p>Hi</p> </body></html>',
    '<p>Hi</p>',
  ],
  ['<!doctype html><body><p>Hi</p></body>', '<p>Hi</p>'],
  ['a<script>evil()</script>b<style>p{}</style>c<iframe src="x">d</iframe><title>t</title>', 'abc'],
  ['<scr<script></script>ipt>x', 'x'],
  ['<scr<script>ipt>x', 'x'],
  ['<img src="a.png"/onclick="x" alt="a">', '<img src="a.png" alt="a">'],
  ['<a href="java\tscript:alert(1)">x</a>', '<a>x</a>'],
  ['<a href=javascript&colon;alert(1) title="t">x</a>', '<a title="t">x</a>'],
  [
    '<img src="data:image/png;base64,AA"><img src="data:text/html,x">',
    '<img src="data:image/png;base64,AA"><img>',
  ],
  ['<p title=">" onclick="x">Hi</p>', '<p title=">">Hi</p>'],
  ['<img o onx=""nerror=alert(1)>', '<img o nerror=alert(1)>'],
  ['<a href onx=""=javascript:alert(1)>x</a>', '<a href >x</a>'],
  [
    '<p title="we are online = yes">turn onclick="x" off</p>',
    '<p title="we are online = yes">turn onclick="x" off</p>',
  ],
])('the first pass converts %j to %j', (html, expected) => {
  expect(sanitizeRichTextHtml(html)).toBe(expected);
});

test.each([
  [`a<img src="https://x.io/web/tracking/open?id=1">b`, 'ab'],
  [`a<img src="https&colon;//x.io/web/tracking/open">b`, 'ab'],
  [`<img src="https://x.io/pics/web/tracking/open">`, `<img src="https://x.io/pics/web/tracking/open">`],
  [
    `<a class="b" href="${CLICK}?u=1&amp;to=https%3A%2F%2Fbuyer.com%2Fa%3Fb%3D%22" title="t"><b>Go</b></a>`,
    `<a class="b" href="https://buyer.com/a?b=&quot;" title="t"><b>Go</b></a>`,
  ],
  [`<a href="${CLICK}?to=javascript%3Aalert(1)">Go</a>`, 'Go'],
  [`<a href='${CLICK}'>Go</a> <a href="https://x.io">there</a>`, 'Go <a href="https://x.io">there</a>'],
])('without own tracking %j is %j', (html, expected) => {
  expect(stripSelfTracking(html)).toBe(expected);
});

test('removes everything from a malicious mail that runs code, submits data or covers the page', () => {
  const clean = sanitizeEmailHtml(
    `<form id="f" action="/x"><input name="q"></form><object data="x"></object><svg><a xlink:href="javascript:1">s</a></svg>
     <div id="p" popover="auto">cover</div><button popovertarget="p" commandfor="p" command="show-popover">b</button>
     <img src=x alt=">" onerror=alert(1)><iframe srcdoc="<script>1</script>"><math><mtext><style><img src onerror=1>
     <video autoplay src="https://x.io/a.mp4"></video><p data-x="1" style="color:red">kept</p>`,
  );
  expect(clean).not.toMatch(
    /<(?:form|input|object|svg|iframe|math|style|script)|popover|command|autoplay|onerror=|data-x/i,
  );
  expect(sanitizeEmailHtml('<p data-x="1" style="color:red">kept</p>')).toBe('<p style="color:red">kept</p>');
});

test('allows references to stored images, but not in links', () => {
  expect(sanitizeEmailHtml('<img src="sigimg:public-resource/u/a.png"><a href="sigimg:x">x</a>')).toBe(
    '<img src="sigimg:public-resource/u/a.png"><a>x</a>',
  );
});

test('returns only escaped text if the sanitizer fails', () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  purify.fails = true;
  expect(sanitizeEmailHtml('<p>1 &lt; 2</p>\n<img src="x">there')).toBe('1 &lt; 2<br>there');
  purify.fails = false;
  log.mockRestore();
});

test.each([
  ['<b>x</b>', false],
  ['</p>', false],
  ['John <john@acme.com> wrote', false],
  ['Ann <a@acme.com> and <p.smith@acme.com>', false],
  ['Delivery < a week', false],
  ['a < BR/>', true],
  ['<p class="x">', true],
  ['<!DOCTYPE html>', true],
])('%j is HTML: %s', (text, expected) => {
  expect(isRichTextHtml(text)).toBe(expected);
});

test.each([
  ['<style>p{color:red}</style><p>Yes,</p><script>go()</script><p>please</p>', 'Yes,\n\nplease'],
  [
    '<div>Hi<br></div><div><br></div><table><tr><td>Lamp</td><td>500</td></tr><tr><td>Tube</td><td>300</td></tr></table><ul><li>red</li></ul>On Monday:<blockquote><pre>a\nb</pre></blockquote>',
    'Hi\n\nLamp   500\nTube   300\n\n- red\n\nOn Monday:\n\na\nb',
  ],
  ['Target < $1.20 if > 5000 pcs\n<ann@acme.com>', 'Target < $1.20 if > 5000 pcs\n<ann@acme.com>'],
])('the text of the mail %j is %j', (source, text) => expect(mailToText(source)).toBe(text));

test('display text preserves lines, collapses spaces and decodes entities', () => {
  expect(htmlToDisplayText('\r\n\n<p>a  b </p>\r\rc&nbsp;&lt;d&gt; \t\n\n')).toBe('a b\n\nc <d>');
  expect(decodeEntities('&#150;&#65;&#x42;&COLON;&#1114112;&#x110000;&unknown;')).toBe(
    '–AB:&#1114112;&#x110000;&unknown;',
  );
});

test.each([
  '<',
  '<a ',
  '<img src="/web/tracking/"',
  '<a href="https://x.io/web/tracking/click">',
  '<script>',
  '<a x=">"',
  '< ',
  '\n',
  '<s',
])('handles a large mail consisting of %j quickly', (piece) => {
  const mail = `${piece.repeat(300_000 / piece.length)}/web/tracking/ x='`;
  // Processor time, because other programs may be running.
  const begin = process.cpuUsage();
  sanitizeRichTextHtml(mail);
  htmlToDisplayText(mail);
  htmlToPlainText(mail);
  expect(process.cpuUsage(begin).user / 1000).toBeLessThan(2000);
});
