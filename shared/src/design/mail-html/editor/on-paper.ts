import type { Node } from '@tiptap/pm/model';
import type { Look } from './nodes/look';

const known = new WeakMap<Node, boolean>();
const names = (style: unknown): boolean => /color|background/i.test(typeof style === 'string' ? style : '');

/** Mails with colours of their own are made for a white ground; the dark palette would make them unreadable. */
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
