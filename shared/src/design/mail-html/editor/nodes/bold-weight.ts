import { Extension, isMarkActive } from '@tiptap/core';
import type { EditorState } from '@tiptap/pm/state';
import { readStyle } from '../style';
import { getOriginalStyle, toDomAttributes, type Formatting } from './block-formatting';

const WEIGHT = 'font-weight';

/** Whether a weight is below normal. `<strong>` makes such text only normal, as it is relative to the text around it. */
export const isLight = (weight: string | undefined): boolean => /^(?:lighter|[1-3]00)\b/i.test(weight ?? '');

/** Whether the first text of the selection is light. */
function isLightText({ selection: { from, to }, doc, storedMarks }: EditorState): boolean {
  let start: number | undefined;
  doc.nodesBetween(from, to, (node, at) => {
    if (node.isText) start ??= Math.max(from, at);
  });
  const position = doc.resolve(start ?? from);
  const marks = storedMarks ?? position.nodeAfter?.marks ?? position.marks();
  const styles = [
    marks.find(({ type }) => type.name === 'inlineStyle')?.attrs['style'] as string | undefined,
  ];
  for (let depth = position.depth; depth > 0; depth -= 1)
    styles.push((position.node(depth).attrs['formatting'] as Formatting | null)?.['style']);
  return isLight(styles.map((style) => readStyle(style).get(WEIGHT)).find(Boolean));
}

/** Bold text with its own weight, where `<strong>` would have another one. */
export const BoldWeight = Extension.create({
  name: 'boldWeight',
  // After the extension whose command it replaces.
  priority: 50,
  addGlobalAttributes: () => [
    {
      types: ['bold'],
      attributes: {
        weight: {
          default: null,
          parseHTML: (element) => readStyle(getOriginalStyle(element)).get(WEIGHT) ?? null,
          renderHTML: ({ weight }) =>
            weight ? toDomAttributes({ style: `${WEIGHT}:${String(weight)}` }) : {},
        },
      },
    },
  ],
  addCommands: () => ({
    toggleBold:
      () =>
      ({ state, commands }) =>
        isMarkActive(state, 'bold')
          ? commands.unsetMark('bold')
          : commands.setMark('bold', { weight: isLightText(state) ? 'bold' : null }),
  }),
});
