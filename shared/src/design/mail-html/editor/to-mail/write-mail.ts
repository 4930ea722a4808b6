import { DOMSerializer, Fragment, type Node } from '@tiptap/pm/model';
import { toMail } from '.';
import type { Step } from '../dom';

/** Boxes that are written by themselves: of a mail that is one large table, a letter changes only those around it. */
const PARTS = ['frame', 'tableCell', 'tableHeader'];

/** Nothing is fetched in a page that is not shown. */
const createPage = () => document.implementation.createHTMLDocument();
let page: Document | undefined;

function textHtml(text: ChildNode): string {
  const box = text.ownerDocument?.createElement('div');
  box?.append(text.cloneNode());
  return box?.innerHTML ?? '';
}

/** The HTML of a node, with that of each part in the place that is held for it. */
function htmlWith(
  node: ChildNode,
  parts: ReadonlyMap<ChildNode, string>,
  around: ReadonlySet<ChildNode>,
): string {
  const part = parts.get(node);
  if (part !== undefined) return part;
  if (!(node instanceof Element)) return textHtml(node);
  if (!around.has(node)) return node.outerHTML;
  const shell = (node.cloneNode() as Element).outerHTML;
  const content = Array.from(node.childNodes, (child) => htmlWith(child, parts, around));
  const end = `</${node.localName}>`;
  return shell.slice(0, -end.length) + content.join('') + end;
}

/** Writes blocks as mail HTML. The engine never changes a node, it replaces it: those from before are known. */
export function createMailWriter(clean: Step): (block: Node) => string {
  const written = new WeakMap<Node, string>();
  const write = (block: Node): string => {
    const known = written.get(block);
    if (known !== undefined) return known;
    page ??= createPage();
    const document = page;
    const body = document.createElement('div');
    const places = new Map<ChildNode, Node>();
    const base = DOMSerializer.fromSchema(block.type.schema);
    const holdPlace = (part: Node) => {
      const place = document.createElement('hr');
      places.set(place, part);
      return place;
    };
    const serializer = new DOMSerializer(
      {
        ...base.nodes,
        ...Object.fromEntries(PARTS.map((name) => [name, holdPlace])),
        untouchedBlock: (part) => base.serializeNode(part, { document }) as HTMLElement,
      },
      base.marks,
    );
    const draw = base.nodes[block.type.name];
    if (PARTS.includes(block.type.name) && draw) {
      const { dom, contentDOM } = DOMSerializer.renderSpec(document, draw(block));
      body.append(dom);
      serializer.serializeFragment(block.content, { document }, contentDOM);
    } else serializer.serializeFragment(Fragment.from(block), { document }, body);
    toMail(body);
    clean(body);

    const parts = new Map(Array.from(places, ([place, part]) => [place, write(part)]));
    const around = new Set<ChildNode>();
    for (const place of places.keys())
      for (let box = place.parentElement; box && !around.has(box); box = box.parentElement) around.add(box);
    const html = Array.from(body.childNodes, (node) => htmlWith(node, parts, around)).join('');
    written.set(block, html);
    return html;
  };
  return write;
}
