/** A conversion step; changes the DOM of a mail in place. */
export type Step = (body: HTMLElement) => void;
export const combineSteps =
  (...steps: Step[]): Step =>
  (body) => {
    for (const step of steps) step(body);
  };

const BLOCKS =
  'address,article,aside,blockquote,center,dd,div,dl,dt,fieldset,figcaption,figure,footer,h1,h2,h3,h4,h5,h6,header,hr,li,main,menu,nav,ol,p,pre,section,table,ul';

export const isBlockElement = (element: Element): boolean => element.matches(BLOCKS);
/** Whether a node is a block or an inline element that contains one. */
export const isBlock = (node: Node): node is HTMLElement =>
  node instanceof HTMLElement && (isBlockElement(node) || containsBlocks(node));
export const containsBlocks = (element: Element): boolean => element.querySelector(BLOCKS) !== null;

/**
 * Whether text consists of collapsible whitespace. Non-breaking spaces are content, as they give lines and cells a
 * height.
 */
export const isBlank = (text: string | null): boolean => !/[^ \t\r\n\f]/.test(text ?? '');

export const isBlankText = (node: Node): boolean => node instanceof Text && isBlank(node.data);

export const isBreak = (node: Node | null | undefined): node is HTMLElement => node?.nodeName === 'BR';

export const unwrap = (element: Element): void => element.replaceWith(...element.childNodes);

export function wrap(nodes: readonly ChildNode[], wrapper: HTMLElement): HTMLElement {
  nodes[0]?.before(wrapper);
  wrapper.append(...nodes);
  return wrapper;
}

/** All texts within an element, also if the caller replaces them. */
export function textsIn(element: Element): Text[] {
  const walker = element.ownerDocument.createTreeWalker(element, NodeFilter.SHOW_TEXT);
  const texts: Text[] = [];
  while (walker.nextNode()) texts.push(walker.currentNode as Text);
  return texts;
}

/** Replaces a text by its lines, separated by `<br>`. */
export const splitAtLineBreaks = (text: Text): void =>
  text.replaceWith(
    ...text.data
      .split(/\r\n?|\n/)
      .flatMap((line, index) => (index ? [text.ownerDocument.createElement('br'), line] : [line])),
  );

export function renameElement(element: HTMLElement, name: string): HTMLElement {
  if (element.localName === name) return element;
  const next = element.ownerDocument.createElement(name);
  for (const { name: attribute, value } of element.attributes) next.setAttribute(attribute, value);
  next.append(...element.childNodes);
  element.replaceWith(next);
  return next;
}

/** All texts, images and line breaks, in document order. */
export function getLeaves(element: Element): ChildNode[] {
  return [...element.childNodes].flatMap((node) =>
    node instanceof Element && node.firstChild ? getLeaves(node) : [node],
  );
}
