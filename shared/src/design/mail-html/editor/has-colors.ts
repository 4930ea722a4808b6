import type { Node } from '@tiptap/pm/model';
import type { Formatting } from './nodes/block-formatting';

const cache = new WeakMap<Node, boolean>();

const setsColor = (style: unknown): boolean =>
  /color|background/i.test(typeof style === 'string' ? style : '');

/** Whether a mail sets colours; it then needs a white background, as it may be unreadable in the dark theme. */
export function hasColors(node: Node): boolean {
  const cached = cache.get(node);
  if (cached !== undefined) return cached;
  const formatting = node.attrs['formatting'] as Formatting | null | undefined;
  const result =
    Boolean(formatting?.['bgcolor'] ?? formatting?.['background']) ||
    setsColor(formatting?.['style']) ||
    node.marks.some(({ attrs }) => setsColor(attrs['style'])) ||
    node.children.some(hasColors);
  cache.set(node, result);
  return result;
}
