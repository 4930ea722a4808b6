import { expect, test } from 'vitest';
import { canonicalToDoc } from './canonical-to-doc';
import { docToCanonical } from './doc-to-canonical';
import type { SignatureDocNode, SignatureMark } from './signature-doc';
import { htmlToSignaturePlainText } from './signature-plain-text';

/** A seeded random generator, so that failures can be reproduced. */
function createRandom(seed: number) {
  let state = seed * 2654435761 + 1;
  const next = () => {
    state = (Math.imul(state ^ (state >>> 15), 2246822519) + 374761393) >>> 0;
    return state / 2 ** 32;
  };
  const below = (most: number) => Math.floor(next() * most);
  const pick = <T>(items: readonly T[]): T => items[below(items.length)] as T;
  const some = <T>(most: number, make: () => T) => Array.from({ length: below(most + 1) }, make);
  return { below, pick, some };
}
type Random = ReturnType<typeof createRandom>;

const TEXTS = [
  'Best regards,',
  ' ',
  'a  b',
  '\u00A0|\u00A0',
  '王伟 · 经理',
  '<b>&amp;lt;',
  `"it's"`,
  '&nbsp;',
  '&#39;&',
  '\\n',
  'x<p>y',
  '😀',
  '<john@acme.com>',
];
const LINKS = ['https://a.io/?a=1&b=2', 'mailto:j@a.io', 'tel:+86 21', 'HTTP://A.io/"x"'];
const IMAGES = ['sigimg:public-resource/u1/agent/a.png', 'https://a.io/l.png?a=1&b="'];

const marks = ({ below, pick }: Random): SignatureMark[] => [
  ...(below(4) === 0 ? [{ type: 'link', attrs: { href: pick(LINKS) } }] : []),
  ...['bold', 'italic', 'underline', 'strike'].filter(() => below(3) === 0).map((type) => ({ type })),
];

/** Inline content as in the editor, where adjacent texts with equal marks are joined. */
function inline(by: Random): SignatureDocNode[] {
  const nodes: SignatureDocNode[] = [{ type: 'text', text: 'A' }];
  for (const node of by.some(6, (): SignatureDocNode => {
    if (by.below(5) === 0) return { type: 'hardBreak' };
    const own = marks(by);
    return { type: 'text', text: by.pick(TEXTS), ...(own.length > 0 ? { marks: own } : {}) };
  })) {
    const last = nodes.at(-1);
    const joins =
      last?.type === 'text' &&
      node.type === 'text' &&
      JSON.stringify(last.marks) === JSON.stringify(node.marks);
    if (joins) last.text = `${last.text}${node.text}`;
    else nodes.push(node);
  }
  return nodes;
}

function block(by: Random): SignatureDocNode {
  const picture = {
    src: by.pick(IMAGES),
    alt: by.pick(TEXTS),
    width: 40 + by.below(500),
    href: by.pick(['', ...LINKS]),
  };
  const text = (textAlign: string): SignatureDocNode => ({
    type: 'paragraph',
    attrs: { textAlign },
    content: inline(by),
  });
  return by.pick<() => SignatureDocNode>([
    () => text(by.pick(['left', 'center', 'right'])),
    () => text('left'),
    () => ({ type: 'image', attrs: picture }),
    () => ({ type: 'signatureDivider' }),
    () => ({ type: 'signatureSpacer', attrs: { height: 4 + by.below(44) } }),
    () => ({
      type: 'signatureLayout',
      attrs: {
        imageSrc: picture.src,
        imageAlt: picture.alt,
        imageWidth: picture.width,
        imageHref: picture.href,
      },
      content: [text('left')],
    }),
  ])();
}

test('all content that the editor supports is parsed as it was written', () => {
  for (let seed = 0; seed < 1500; seed += 1) {
    const by = createRandom(seed);
    const doc = { type: 'doc', content: [block(by), ...by.some(5, () => block(by))] };
    const { html } = docToCanonical(doc);
    const read = canonicalToDoc(html);
    expect(read, `seed ${seed}`).toEqual(doc);
    expect(docToCanonical(read).html, `seed ${seed}`).toBe(html);
  }
});

const PIECES = [
  ...TEXTS,
  '<p>',
  '</p>',
  '<div>',
  '</div>',
  '<br>',
  '<br/>\n  ',
  '<b>',
  '</b>',
  '<span style="color:#f00">',
  '<span>',
  '</span>',
  '<font color="red">',
  '</font>',
  '<a href="https://a.io">',
  '<a href="/rel">',
  "<a href='www.a.io'>",
  '</a>',
  '<img src="data:image/png;base64,A">',
  '<img src="https://a.io/x.png" style="border-radius:50%">',
  '<table><tr><td>',
  '</td><td width="30%">',
  '</td></tr></table>',
  '<table data-sig-root="1"><tr><td align="center">',
  '<ul><li>',
  '</li></ul>',
  '<!-- c -->',
  '<',
  '>',
  '"',
  '<a x="',
];

test('any text can be opened, and writing it a second time does not change it', () => {
  for (let seed = 0; seed < 3000; seed += 1) {
    const by = createRandom(seed);
    const stored = by.some(9, () => by.pick(PIECES)).join('');
    const once = docToCanonical(canonicalToDoc(stored)).html;
    const twice = docToCanonical(canonicalToDoc(once)).html;
    expect(twice, JSON.stringify(stored)).toBe(once);
    expect(htmlToSignaturePlainText(twice)).toBe(htmlToSignaturePlainText(once));
  }
});
