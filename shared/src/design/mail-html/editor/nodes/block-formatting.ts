import { Extension } from '@tiptap/core';
import { Plugin } from '@tiptap/pm/state';
import { BLOCKS_WITH_DIRECTION } from '../direction';
import { parserOf } from './parser';

const ATTRIBUTES = [
  'style',
  'width',
  'height',
  'align',
  'valign',
  'bgcolor',
  'background',
  'border',
  'bordercolor',
  'cellpadding',
  'cellspacing',
  'rules',
  'frame',
  'nowrap',
  'hspace',
  'vspace',
  'role',
];

const LINE_ATTRIBUTES = [...ATTRIBUTES, 'noshade', 'size', 'color'];

/** The `style` and legacy attributes of an element, as written by the author of the mail. */
export type Formatting = Readonly<Record<string, string>>;

/** The original style. In the editor's own DOM it is in `data-style`, see `toDomAttributes`. */
export const getOriginalStyle = (element: Element): string | null =>
  element.getAttribute('data-style') ?? element.getAttribute('style');

export function readFormatting(element: Element): Formatting | null {
  const attributes = element.localName === 'hr' ? LINE_ATTRIBUTES : ATTRIBUTES;
  const own = attributes.flatMap((name) => {
    const value = name === 'style' ? getOriginalStyle(element) : element.getAttribute(name);
    return value === null || (name === 'style' && !value.trim()) ? [] : [[name, value] as const];
  });
  return own.length ? Object.fromEntries(own) : null;
}

/** Adds the original style as `data-style`, because browsers drop unknown properties from `style`. */
export const toDomAttributes = (formatting: Formatting | null | undefined): Record<string, string> =>
  formatting?.['style'] ? { ...formatting, 'data-style': formatting['style'] } : { ...formatting };

/** Whether a heading was created in the editor, like the `tag` of paragraphs. */
const headingTag = {
  default: 'new',
  keepOnSplit: false,
  parseHTML: ({ dataset }: HTMLElement) => (dataset['new'] === undefined ? 'p' : 'new'),
  renderHTML: ({ tag }: Record<string, unknown>) => (tag === 'new' ? { 'data-new': '' } : {}),
};

const formattingAttribute = {
  default: null,
  parseHTML: readFormatting,
  renderHTML: ({ formatting }: Record<string, unknown>) => toDomAttributes(formatting as Formatting | null),
};

/** Preserves the formatting of blocks, which cannot be changed in the toolbar. */
export const BlockFormatting = Extension.create({
  name: 'blockFormatting',
  addProseMirrorPlugins() {
    // After a composition the engine parses its own DOM; the default parser would convert styles to marks.
    return [new Plugin({ props: { domParser: parserOf(this.editor.schema) } })];
  },
  addGlobalAttributes: () => [
    {
      types: [...BLOCKS_WITH_DIRECTION, 'listItem', 'horizontalRule', 'picture'],
      attributes: { formatting: formattingAttribute },
    },
    { types: ['heading'], attributes: { tag: headingTag } },
  ],
});
