/*
 * Pins the exact markup that docToCanonical and blockRawHtml write. Small builders create document
 * nodes, `write` converts them, and the table of cases compares the complete result for one node
 * at a time. The remaining tests cover blocks that the editor has no node for, the skipping of
 * empty paragraphs, and the warnings for unknown nodes and exceeded limits.
 */
import { expect, test } from 'vitest';
import { blockRawHtml } from './canonical-rows';
import { docToCanonical } from './doc-to-canonical';
import type { SignatureDocNode, SignatureMark } from './signature-doc';

/**
 * Spelled out instead of imported from canonical-rows, so that a change to the root template there
 * makes these tests fail.
 */
const ROOT =
  '<table role="presentation" cellpadding="0" cellspacing="0" border="0" data-sig-root="1" style="border-collapse:collapse;font-family:Arial,Helvetica,sans-serif;color:#333333;font-size:14px;line-height:1.5;">';
/**
 * A mark given as a string becomes `{ type }`; marks with attributes, such as links, are passed as
 * objects.
 */
const run = (text: string, ...marks: (string | SignatureMark)[]): SignatureDocNode => ({
  type: 'text',
  text,
  marks: marks.map((mark) => (typeof mark === 'string' ? { type: mark } : mark)),
});
const link = (href: string): SignatureMark => ({ type: 'link', attrs: { href } });
const paragraph = (...content: SignatureDocNode[]): SignatureDocNode => ({ type: 'paragraph', content });
/**
 * The extra attributes are spread last, so a case can replace the defaults as well as add an href.
 */
const image = (width: number, attrs = {}): SignatureDocNode => ({
  type: 'image',
  attrs: { src: 's', alt: '', width, ...attrs },
});
const write = (...content: SignatureDocNode[]) => docToCanonical({ type: 'doc', content });
/**
 * Takes the width that is expected after clamping, and an alt that is already escaped: the linked
 * picture passes 1000 to the node but 600 here, and the layout passes 0 but expects 120.
 */
const img = (src: string, alt: string, width: number) =>
  `<img data-sig="image" src="${src}" alt="${alt}" width="${width}" style="display:block;width:${width}px;height:auto;border:0;outline:none;text-decoration:none;" />`;

// Stored signatures depend on every character of this markup.
test.each<[string, SignatureDocNode, string]>([
  [
    'text with marks, a link, a break and special characters',
    paragraph(
      run('A&B\u00A0', 'bold', 'italic', link('https://a.io/?x=1&y="')),
      { type: 'hardBreak' },
      run("<'>", 'strike', 'underline'),
      run('ftp', link('ftp://a.io')),
      run('tel', link('tel:+861')),
    ),
    '<tr><td data-sig="text" align="left" valign="top" style="padding:0 0 4px 0;"><a href="https://a.io/?x=1&amp;y=&quot;" style="color:#1a73e8;text-decoration:none;"><strong><em>A&amp;B&nbsp;</em></strong></a><br /><u><s>&lt;&#39;&gt;</s></u>ftp<a href="tel:+861" style="color:#1a73e8;text-decoration:none;">tel</a></td></tr>',
  ],
  [
    'centred text',
    { ...paragraph(run('a')), attrs: { textAlign: 'center' } },
    '<tr><td data-sig="text" align="center" valign="top" style="padding:0 0 4px 0;text-align:center;">a</td></tr>',
  ],
  [
    'a linked picture',
    image(1000, { alt: 'L"', href: 'https://a.io' }),
    `<tr><td data-sig="image" align="left" valign="top" style="padding:0;"><a href="https://a.io" style="text-decoration:none;">${img('s', 'L&quot;', 600)}</a></td></tr>`,
  ],
  [
    'a divider',
    { type: 'signatureDivider' },
    '<tr><td data-sig="divider" style="padding:8px 0;"><div style="border-top:1px solid #E0E0E0;font-size:0;line-height:0;">&nbsp;</div></td></tr>',
  ],
  [
    'a spacer',
    { type: 'signatureSpacer', attrs: { height: 100 } },
    '<tr><td data-sig="spacer" valign="top" style="height:48px;font-size:0;line-height:0;">&nbsp;</td></tr>',
  ],
  [
    'a layout without a logo',
    {
      type: 'signatureLayout',
      attrs: { imageSrc: '', imageWidth: 0 },
      content: [paragraph(run('a')), paragraph(), paragraph(run('b'))],
    },
    `<tr><td data-sig="columns" valign="top" style="padding:0;"><table role="presentation" cellpadding="0" cellspacing="0" border="0" style="border-collapse:collapse;"><tr><td width="25%" valign="top" style="padding:0 12px 0 0;">${img('', '', 120)}</td><td width="75%" valign="top">a<br />b</td></tr></table></td></tr>`,
  ],
  ['a preserved row', { type: 'signatureRaw', attrs: { row: '<tr><td>x</td></tr>' } }, '<tr><td>x</td></tr>'],
])('writes %s', (_name, node, row) => {
  // Comparing the whole result also proves that none of these nodes causes a warning.
  expect(write(node)).toEqual({ html: `${ROOT}${row}</table>`, warnings: [] });
});

test('writes blocks that the editor does not support', () => {
  expect(blockRawHtml({ type: 'raw', html: '<ul></ul>' })).toBe(
    '<tr><td data-sig="text" valign="top" style="padding:0;"><ul></ul></td></tr>',
  );
  // Covers two rules at once: "\r\n" yields a single break, and the "<" is escaped. The ratio
  // '1:1' has no entry in the table of widths, hence the 50% below.
  const side = { type: 'text', text: 'a\r\n<b', align: 'left' } as const;
  expect(blockRawHtml({ type: 'columns', ratio: '1:1', left: side, right: side })).toContain(
    '<td width="50%" valign="top">a<br />&lt;b</td>',
  );
});

test('skips empty paragraphs; a signature with only these is empty', () => {
  // The second paragraph holds a space, a non-breaking space and a break. trim() removes both
  // kinds of space, and a break alone does not count as content.
  expect(write(paragraph(), paragraph(run(' \u00A0'), { type: 'hardBreak' }))).toEqual({
    html: '',
    warnings: [],
  });
  // Three paragraphs give two rows, since the empty one in the middle is dropped. The root table
  // itself has no `<tr>`, so each match is a row.
  expect(write(paragraph(run('a')), paragraph(), paragraph(run('b'))).html.match(/<tr>/g)).toHaveLength(2);
});

test('exceeded limits cause warnings, but everything is written', () => {
  // The video node gives a warning but no row, which leaves 41 + 4 = 45 rows against a limit of
  // 40, and 4 images against 3. The text alone has 4100 characters; the markup around it takes the
  // length past 6000.
  const rows = write(
    { type: 'video' },
    ...Array.from({ length: 41 }, () => paragraph(run('x'.repeat(100)))),
    ...Array.from({ length: 4 }, () => image(0)),
  );
  // The order matters: unknown nodes are reported while the rows are made, the limits afterwards.
  expect(rows.warnings).toEqual([
    '未识别的节点 video，已忽略',
    '签名最多 40 个块',
    '签名最多 3 张图片',
    '签名 HTML 超过 6000 字符',
  ]);
  expect(rows.html.match(/<tr>/g)).toHaveLength(45);
});
