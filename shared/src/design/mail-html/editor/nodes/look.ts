import { Extension } from '@tiptap/core';
import { Plugin } from '@tiptap/pm/state';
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

/** The style and the old attributes that the author of a mail gave an element. */
export type Look = Readonly<Record<string, string>>;

/** As it was written: the engine also reads the elements that it has drawn itself. */
export const writtenStyle = (element: Element): string | null =>
  element.getAttribute('data-style') ?? element.getAttribute('style');

export function lookOf(element: Element): Look | null {
  const own = ATTRIBUTES.flatMap((name) => {
    const value = name === 'style' ? writtenStyle(element) : element.getAttribute(name);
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
  addProseMirrorPlugins() {
    // The engine reads back what an input method has typed: a heavy font in a style must not become bold then.
    return [new Plugin({ props: { domParser: parserOf(this.editor.schema) } })];
  },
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
