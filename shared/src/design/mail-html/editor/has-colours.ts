import type { Node } from '@tiptap/pm/model';
import type { Look } from './nodes/look';

const known = new WeakMap<Node, boolean>();
const names = (style: unknown): boolean => /color|background/i.test(typeof style === 'string' ? style : '');

/** Mails that set colours are drawn on white: with the dark palette they would be unreadable. */
export function hasColours(node: Node): boolean {
  const found = known.get(node);
  if (found !== undefined) return found;
  const look = node.attrs['look'] as Look | null | undefined;
  const has =
    Boolean(look?.['bgcolor'] ?? look?.['background']) ||
    names(look?.['style']) ||
    node.marks.some(({ attrs }) => names(attrs['style'])) ||
    node.children.some(hasColours);
  known.set(node, has);
  return has;
}
