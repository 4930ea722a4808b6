import { Extension, Mark } from '@tiptap/core';
import { Fragment, type Node as TextNode } from '@tiptap/pm/model';
import { Plugin, type EditorState } from '@tiptap/pm/state';
import { Decoration, DecorationSet } from '@tiptap/pm/view';
import { isKept } from './kept-tables';

const TEXT = ['color', 'font-family', 'font-size', 'line-height', 'letter-spacing', 'text-transform'];
/** What a link that looks like a button consists of. */
const BOX = ['background-color', 'padding', 'border', 'border-radius', 'display', 'text-decoration'];
const BLOCKS = 'blockquote,div,h1,h2,h3,h4,h5,h6,hr,img,ol,p,pre,table,ul';
const INLINE = 'a,abbr,b,big,code,del,em,font,i,ins,mark,s,small,span,strike,strong,sub,sup,u';
const FONT_SIZES = ['', '10px', '13px', '16px', '18px', '24px', '32px', '48px'];

type Look = Readonly<Record<string, string>>;

const channels = (colour: string): number[] =>
  colour.startsWith('rgb(') ? (colour.match(/\d+/g) ?? []).map(Number) : [];
/** The browser writes colours in a form that older Outlooks do not draw. */
const plain = (style: string): string =>
  style.replace(
    /rgb\([\d, ]+\)/g,
    (colour) =>
      `#${channels(colour)
        .map((channel) => channel.toString(16).padStart(2, '0'))
        .join('')}`,
  );
export const withPlainColours = (html: string): string => html.replace(/style="[^"]*"/g, plain);

/** Headings have sizes of their own. */
const sizeless = ({ 'font-size': _size, 'line-height': _height, ...look }: Look): Look => look;
const written = (look: Look): string =>
  Object.entries(look)
    .map(([name, value]) => `${name}:${plain(value)};`)
    .join('');

function declared({ style }: HTMLElement, names: readonly string[]): Look {
  const values = names.map((name) => [name, style.getPropertyValue(name)] as const);
  return Object.fromEntries(values.filter(([, value]) => value && value !== 'inherit'));
}

/** White letters need their ground. Others are read without it, and paragraphs would cut it into strips. */
function isGround(colour: string): boolean {
  const [red = 0, green = 0, blue = 0] = channels(colour);
  return !/^(?:$|rgba|white|transparent|inherit|initial|unset)/.test(colour) && red + green + blue < 384;
}

function ownLook(element: HTMLElement): Look {
  const { style } = element;
  const attribute = (name: string) => element.getAttribute(name) ?? '';
  style.backgroundColor ||= attribute('bgcolor');
  if (element.localName === 'font') {
    style.color ||= attribute('color');
    style.fontFamily ||= attribute('face');
    style.fontSize ||= FONT_SIZES[Number(attribute('size'))] ?? '';
  }
  if (element.matches(INLINE)) return declared(element, [...TEXT, ...BOX]);
  return declared(element, isGround(style.backgroundColor) ? [...TEXT, 'background-color'] : TEXT);
}

function ownSide(element: HTMLElement): string {
  if (element.localName === 'center') return 'center';
  // That of a table is its own place.
  const side = element.localName === 'table' ? null : element.getAttribute('align');
  return element.style.textAlign || side || '';
}

/**
 * Notes on the elements of a stored mail how its author made them look. The engine has neither their frames nor their cells, and
 * asks what its paragraphs and words stand in.
 */
export function withLooks(html: string): string {
  if (!/\b(?:style|align|bgcolor)=|<(?:font|center)\b/i.test(html)) return html;
  const { body } = new DOMParser().parseFromString(html, 'text/html');
  const note = (parent: Element, block: Look, text: Look, side: string): void => {
    for (const element of parent.children) {
      if (!(element instanceof HTMLElement) || element.localName === 'br') continue;
      if (element instanceof HTMLTableElement && isKept(element)) {
        const around = written(block);
        if (around) element.setAttribute('style', around + (element.getAttribute('style') ?? ''));
        continue;
      }
      const isInline = element.matches(INLINE);
      const own = ownLook(element);
      const inBlock = isInline
        ? block
        : { ...(/^h\d$/.test(element.localName) ? sizeless(block) : block), ...own };
      const inText = isInline ? { ...text, ...own } : text;
      const inSide = isInline ? side : ownSide(element) || side;
      if (!isInline) {
        element.dataset['look'] = written(inBlock);
        element.dataset['side'] = inSide;
      } else if (Object.keys(inText).length > 0) element.dataset['text'] = written(inText);
      note(element, inBlock, inText, inSide);
    }
  };
  note(body, {}, {}, '');
  // The engine makes paragraphs of them, which would stand in nothing.
  for (const item of body.querySelectorAll('li')) {
    const text = body.ownerDocument.createElement('p');
    while (item.firstChild && !(item.firstChild instanceof Element && item.firstChild.matches(BLOCKS)))
      text.append(item.firstChild);
    if (text.textContent.trim()) item.prepend(text);
  }
  return body.innerHTML;
}

const noted = (element: HTMLElement, name: 'look' | 'side'): string | undefined =>
  element.closest<HTMLElement>('[data-look]')?.dataset[name];

/** Gives a block that takes the place of another one its look. */
export function takeLook(block: HTMLElement, from: HTMLElement | undefined): void {
  if (!from) return;
  const look = noted(from, 'look');
  if (look === undefined) return;
  block.dataset['look'] = look;
  block.dataset['side'] = noted(from, 'side');
}

/** Whether two lines can share a paragraph. */
export const isSameSide = (one: HTMLElement, other: HTMLElement): boolean =>
  noted(one, 'side') === noted(other, 'side');

/** The contents of a line that comes into the paragraph of others. */
export function withOwnLook(line: HTMLElement, paragraph: HTMLElement): Node[] {
  const look = noted(line, 'look');
  if (!look || look === noted(paragraph, 'look')) return [...line.childNodes];
  const text = line.ownerDocument.createElement('span');
  text.dataset['text'] = look;
  text.append(...line.childNodes);
  return [text];
}

const WordLook = Mark.create({
  name: 'look',
  addAttributes: () => ({
    style: { default: '', parseHTML: (element) => element.dataset['text'] ?? '' },
  }),
  // Bold words and links have a look, too: the other rules come after it.
  parseHTML: () => [{ tag: '[data-text]', consuming: false, priority: 60 }],
  renderHTML: ({ mark }) => ['span', { style: mark.attrs['style'] as string }, 0],
});

/** Fonts, colours and sides of a mail that was not written here. There are no buttons for them. */
export const KeptLooks = Extension.create({
  name: 'keptLooks',
  addExtensions: () => [WordLook],
  addProseMirrorPlugins: () => [new Plugin({ props: { decorations: drawLooks } })],
  addGlobalAttributes: () => [
    {
      types: ['paragraph', 'heading'],
      attributes: {
        // null: written since, as the paragraph above.
        look: {
          default: null,
          parseHTML: (element) => noted(element, 'look') ?? null,
          renderHTML: ({ look }) => (look ? { style: look as string } : {}),
        },
      },
    },
    {
      types: ['paragraph', 'heading', 'image'],
      attributes: {
        side: {
          default: null,
          parseHTML: (element) => noted(element, 'side') || null,
          renderHTML: ({ side }) => (side ? { style: `text-align:${side};` } : {}),
        },
      },
    },
  ],
});

/** That of its first text which has one; headings have another. */
const lookOf = ({ type, attrs, isTextblock, children }: TextNode): string | null =>
  type.name === 'paragraph'
    ? (attrs['look'] as string | null)
    : isTextblock
      ? null
      : (children.map(lookOf).find((known) => known !== null) ?? null);

/** For each block of a mail, the look of what has none: what was written or pasted since is as the text above it. */
export function looksAround({ children }: TextNode): string[] {
  const own = children.map(lookOf);
  let look = own.find((known) => known !== null) ?? '';
  return own.map((known) => (look = known ?? look));
}

const lookIn = ({ type }: TextNode, look: string): string =>
  type.name === 'heading' ? look.replace(/\b(?:font-size|line-height):[^;]*;/g, '') : look;

export function inLook(block: TextNode, look: string): TextNode {
  if (!look || block.isLeaf) return block;
  if (!block.isTextblock)
    return block.copy(Fragment.from(block.children.map((child) => inLook(child, look))));
  const { type, attrs, content, marks } = block;
  return attrs['look'] === null
    ? type.create({ ...attrs, look: lookIn(block, look) }, content, marks)
    : block;
}

function drawLooks({ doc }: EditorState): DecorationSet | null {
  const looks = looksAround(doc);
  if (!looks.some(Boolean)) return null;
  const drawn: Decoration[] = [];
  doc.forEach((block, at, index) => {
    const look = looks[index];
    if (look && !block.isLeaf && !block.attrs['look'])
      drawn.push(Decoration.node(at, at + block.nodeSize, { style: lookIn(block, look) }));
  });
  return DecorationSet.create(doc, drawn);
}
