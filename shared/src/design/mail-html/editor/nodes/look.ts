import { Extension } from '@tiptap/core';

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

/** The style and the old attributes that the author of a mail gave an element. */
export type Look = Readonly<Record<string, string>>;

export function lookOf(element: Element): Look | null {
  const own = ATTRIBUTES.flatMap((name) => {
    const value = element.getAttribute(name);
    return value === null || (name === 'style' && !value.trim()) ? [] : [[name, value] as const];
  });
  return own.length ? Object.fromEntries(own) : null;
}

/** The browser keeps of a style what it knows; as written it goes along for the mail. */
export const drawn = (look: Look | null | undefined): Record<string, string> =>
  look?.['style'] ? { ...look, 'data-style': look['style'] } : { ...look };

export const lookAttribute = {
  default: null,
  parseHTML: lookOf,
  renderHTML: ({ look }: Record<string, unknown>) => drawn(look as Look | null),
};

/** Blocks keep what their author made them look like. There are no buttons for it. */
export const BlockLooks = Extension.create({
  name: 'blockLooks',
  addGlobalAttributes: () => [
    {
      types: [
        'paragraph',
        'heading',
        'blockquote',
        'bulletList',
        'orderedList',
        'listItem',
        'horizontalRule',
        'frame',
        'table',
        'tableRow',
        'tableCell',
        'tableHeader',
        'picture',
      ],
      attributes: { look: lookAttribute },
    },
  ],
});
