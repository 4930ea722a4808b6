import { DOMSerializer, Fragment, type Node } from '@tiptap/pm/model';
import { toMail } from '.';
import type { Step } from '../dom';

/** Nodes whose HTML is cached separately, so that typing in a large table only writes the cells around the change. */
const CACHED_NODES = ['frame', 'pageFrame', 'tableCell', 'tableHeader'];

/** A separate document, in which images are not loaded. */
const createPage = () => document.implementation.createHTMLDocument();
let page: Document | undefined;

function textHtml(text: ChildNode): string {
  const box = text.ownerDocument?.createElement('div');
  box?.append(text.cloneNode());
  return box?.innerHTML ?? '';
}

/**
 * Serializes a node and inserts the cached HTML at the placeholders.
 * @param ancestors all elements that contain a placeholder
 */
function serialize(
  node: ChildNode,
  parts: ReadonlyMap<ChildNode, string>,
  ancestors: ReadonlySet<ChildNode>,
): string {
  const part = parts.get(node);
  if (part !== undefined) return part;
  if (!(node instanceof Element)) return textHtml(node);
  if (!ancestors.has(node)) return node.outerHTML;
  const shell = (node.cloneNode() as Element).outerHTML;
  const content = Array.from(node.childNodes, (child) => serialize(child, parts, ancestors));
  const end = `</${node.localName}>`;
  return shell.slice(0, -end.length) + content.join('') + end;
}

/** Creates a function that writes blocks as mail HTML. Results are cached by node, as nodes are immutable. */
export function createMailWriter(clean: Step): (block: Node) => string {
  const cache = new WeakMap<Node, string>();
  const write = (block: Node): string => {
    const cached = cache.get(block);
    if (cached !== undefined) return cached;
    page ??= createPage();
    const document = page;
    const body = document.createElement('div');
    const placeholders = new Map<ChildNode, Node>();
    const base = DOMSerializer.fromSchema(block.type.schema);
    const createPlaceholder = (part: Node) => {
      const placeholder = document.createElement('hr');
      placeholders.set(placeholder, part);
      return placeholder;
    };
    const serializer = new DOMSerializer(
      {
        ...base.nodes,
        ...Object.fromEntries(CACHED_NODES.map((name) => [name, createPlaceholder])),
        untouchedBlock: (part) => base.serializeNode(part, { document }) as HTMLElement,
      },
      base.marks,
    );
    const toDom = base.nodes[block.type.name];
    if (CACHED_NODES.includes(block.type.name) && toDom) {
      const { dom, contentDOM } = DOMSerializer.renderSpec(document, toDom(block));
      body.append(dom);
      serializer.serializeFragment(block.content, { document }, contentDOM);
    } else serializer.serializeFragment(Fragment.from(block), { document }, body);
    toMail(body);
    clean(body);

    const parts = new Map(Array.from(placeholders, ([placeholder, part]) => [placeholder, write(part)]));
    const ancestors = new Set<ChildNode>();
    for (const placeholder of placeholders.keys())
      for (let box = placeholder.parentElement; box && !ancestors.has(box); box = box.parentElement)
        ancestors.add(box);
    const html = Array.from(body.childNodes, (node) => serialize(node, parts, ancestors)).join('');
    cache.set(block, html);
    return html;
  };
  return write;
}
