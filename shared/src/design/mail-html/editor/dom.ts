/** Changes the DOM of a mail in place. */
export type Step = (body: HTMLElement) => void;
export const inTurn =
  (...steps: Step[]): Step =>
  (body) => {
    for (const step of steps) step(body);
  };

const BLOCKS =
  'address,article,aside,blockquote,center,dd,div,dl,dt,fieldset,figcaption,figure,footer,h1,h2,h3,h4,h5,h6,header,hr,li,main,menu,nav,ol,p,pre,section,table,ul';

export const isBox = (element: Element): boolean => element.matches(BLOCKS);
/** A block, or inline elements around one. */
export const isBlock = (node: Node): node is HTMLElement =>
  node instanceof HTMLElement && (isBox(node) || holdsBlocks(node));
export const holdsBlocks = (element: Element): boolean => element.querySelector(BLOCKS) !== null;

/** No-break spaces are content: they hold lines and cells open. */
export const isBlank = (text: string | null): boolean => !/[^ \t\r\n\f]/.test(text ?? '');

export const isBlankText = (node: Node): boolean => node instanceof Text && isBlank(node.data);

export const isBreak = (node: Node | null | undefined): node is HTMLElement => node?.nodeName === 'BR';

export const unwrap = (element: Element): void => element.replaceWith(...element.childNodes);

export function wrap(nodes: readonly ChildNode[], wrapper: HTMLElement): HTMLElement {
  nodes[0]?.before(wrapper);
  wrapper.append(...nodes);
  return wrapper;
}

export function renamed(element: HTMLElement, name: string): HTMLElement {
  if (element.localName === name) return element;
  const next = element.ownerDocument.createElement(name);
  for (const { name: attribute, value } of element.attributes) next.setAttribute(attribute, value);
  next.append(...element.childNodes);
  element.replaceWith(next);
  return next;
}

/** Texts, pictures and breaks in their order. */
export function leavesOf(element: Element): ChildNode[] {
  return [...element.childNodes].flatMap((node) =>
    node instanceof Element && node.firstChild ? leavesOf(node) : [node],
  );
}
