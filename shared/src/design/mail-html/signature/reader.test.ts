import { expect, test } from 'vitest';
import { canonicalToDoc } from './canonical-to-doc';
import { docToCanonical } from './doc-to-canonical';
import { parseHtml, serializeNodes } from './html-tree';
import { parseSignatureHtml } from './parse-signature-html';
import { htmlToSignaturePlainText, looksLikeSignatureHtml } from './signature-plain-text';

const root = (cells: string) => `<table data-sig-root="1"><tbody><tr>${cells}</tr></tbody></table>`;
const columns = (cells: string) => root(`<td data-sig="columns"><table><tr>${cells}</tr></table></td>`);
const rewrite = (stored: string) => docToCanonical(canonicalToDoc(stored)).html;

test.each<[string, object[]]>([
  ['  ', []],
  ['Best,\\nJohn <john@acme.com>', [{ type: 'text', text: 'Best,\nJohn <john@acme.com>', align: 'left' }]],
  [
    '<p>Hi</p><p>there</p>',
    [{ type: 'text', text: 'Hi\nthere', rawHtml: '<p>Hi</p><p>there</p>', align: 'left' }],
  ],
  ['<div><img src="a"></div>', [{ type: 'raw', html: '<div><img src="a"></div>' }]],
  [
    '<table data-sig-root=""><tr><td>a</td></tr></table>',
    [{ type: 'raw', html: '<table data-sig-root=""><tr><td>a</td></tr></table>' }],
  ],
  [
    root(
      '<td data-sig="Spacer" style="height: 20px"></td><td data-sig="divider"></td><td style="text-align : Right">a</td><td><a href="h"><img src="s" src="t" alt="&amp;lt;" width="50%"></a></td>',
    ),
    [
      { type: 'spacer', height: 20 },
      { type: 'divider' },
      { type: 'text', text: 'a', rawHtml: 'a', align: 'right' },
      { type: 'image', src: 's', alt: '&lt;', width: 50, href: 'h' },
    ],
  ],
  [columns('<td>only</td>'), [{ type: 'text', text: 'only', rawHtml: 'only', align: 'left' }]],
  [
    `Hi ${root('<td data-sig="text">a</td>')}<!-- end -->`,
    [
      { type: 'text', text: 'Hi', rawHtml: 'Hi', align: 'left' },
      { type: 'text', text: 'a', rawHtml: 'a', align: 'left' },
    ],
  ],
])('reads %j', (stored, blocks) => {
  expect(parseSignatureHtml(stored)).toEqual(blocks);
});

test.each([
  ['30%', '1:3'],
  ['65%', '3:1'],
  ['50%', '1:1'],
  ['30', '1:1'],
])('a first column with a width of %s gives the ratio %s', (width, ratio) => {
  expect(parseSignatureHtml(columns(`<td width="${width}">a</td><td>b</td>`))).toMatchObject([
    { type: 'columns', ratio },
  ]);
});

test.each([
  '<a href="https://a.io">x</a>',
  '<a href="tel:+86123">x</a>',
  '<p style="margin: 0">x</p><div><br></div>',
  'x<br><b>y</b>',
])('%j is editable', (html) => {
  expect(canonicalToDoc(html).content).toMatchObject([{ type: 'paragraph' }]);
});

// The editor does not support all of this content, so it must be preserved unchanged.
test.each([
  '<a href="www.acme.com">site</a>',
  '<a href="https://a.io" style="color:red">x</a>',
  '<span style="color:#f00">x</span>',
  '<font size="2">x</font>',
  '<p style="text-align:center">x</p>',
  'H<sub>2</sub>O',
  '<!-- note --><b>x</b>',
  'x<img src="https://a.io/a.png">',
  '<img src="https://a.io/a.png"><img src="https://a.io/b.png">',
  '<img src="https://a.io/a.png" style="border-radius:50%">',
  '<ul><li>x</li></ul>',
])('%j stays a preserved row', (html) => {
  for (const stored of [html, root(`<td data-sig="text">${html}</td>`), root(`<td>${html}</td>`)]) {
    expect(canonicalToDoc(stored).content).toMatchObject([{ type: 'signatureRaw' }]);
    expect(rewrite(stored)).toContain(`>${html}</td>`);
  }
});

test('preserves colour, size and alignment of cells', () => {
  expect(
    rewrite(root('<td data-sig="text" style="background-color:#fff;color:#f00;font-size: 18px">x</td>')),
  ).toContain('<span style="color:#f00;font-size: 18px;">x</span>');
  expect(
    rewrite(columns('<td width="25%"><img src="https://a.io/a.png"></td><td align="center">x</td>')),
  ).toContain('<td width="75%" valign="top"><div align="center">x</div></td>');
  expect(rewrite(root('<td align="center"><img src="https://a.io/a.png"></td>'))).toContain(
    '<div align="center"><img',
  );
});

test('converts paragraphs of other programs to lines', () => {
  const html = '<div>a</div>\n<div><br></div>\n<div><b>b\n  c</b><br></div><p>d</p>';
  expect(rewrite(html)).toContain('>a<br /><br /><strong>b c</strong><br />d</td>');
  expect(canonicalToDoc('')).toEqual({ type: 'doc', content: [{ type: 'paragraph' }] });
  expect(canonicalToDoc(root('<td data-sig="text"></td>')).content).toEqual([
    { type: 'paragraph', attrs: { textAlign: 'left' } },
  ]);
});

test('preserves characters written as named entities', () => {
  expect(rewrite('<p>&copy; Ren&eacute; &mdash; R&amp;D &constructor; &amp;copy;</p>')).toContain(
    '>© René — R&amp;D &amp;constructor; &amp;copy;</td>',
  );
});

test('a layout stored without a logo stays editable', () => {
  const { html } = docToCanonical({
    type: 'doc',
    content: [
      {
        type: 'signatureLayout',
        attrs: { imageSrc: '' },
        content: [{ type: 'paragraph', content: [{ type: 'text', text: 'a' }] }],
      },
    ],
  });
  expect(canonicalToDoc(html).content).toMatchObject([{ type: 'signatureLayout', attrs: { imageSrc: '' } }]);
  expect(rewrite(html)).toBe(html);
});

test('converts a signature to plain text', () => {
  expect(looksLikeSignatureHtml('<john@acme.com> a<b')).toBe(false);
  expect(htmlToSignaturePlainText('a\\r\\nb\\nc ')).toBe('a\nb\nc');
  expect(
    htmlToSignaturePlainText(
      '<p>a &nbsp; b</p><br><br>\r\n<h1>&amp;lt;&#1114112;</h1><table><tr><td>John <john@acme.com></td></tr></table>',
    ),
  ).toBe('a b\n\n&lt;&#1114112;\nJohn <john@acme.com>');
  expect(serializeNodes(parseHtml('<P Class=x>a<br>&lt;</i></P>').children)).toBe(
    '<p class="x">a<br />&lt;</p>',
  );
});
