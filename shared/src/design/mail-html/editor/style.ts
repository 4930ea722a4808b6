/**
 * The declarations of a style attribute. Parsed here, because browsers drop properties that only mail programs support.
 */
export type Style = Map<string, string>;

const DECLARATION = /(?:"[^"]*"|'[^']*'|\([^)]*\)|[^;"'(])+/g;

export function readStyle(text: string | null | undefined): Style {
  const style: Style = new Map();
  for (const [declaration] of (text ?? '').matchAll(DECLARATION)) {
    const colon = declaration.indexOf(':');
    const name = declaration.slice(0, Math.max(colon, 0)).trim().toLowerCase();
    if (!name) continue;
    style.delete(name);
    style.set(name, declaration.slice(colon + 1).trim());
  }
  return style;
}

export const writeStyle = (style: Iterable<readonly [string, string]>): string =>
  Array.from(style, ([name, value]) => `${name}:${value}`).join(';');

export const styleOf = (element: Element): Style => readStyle(element.getAttribute('style'));

/** Adds declarations to an element; its existing ones take precedence. */
export function addStyle(element: Element, text: string): void {
  const own = element.getAttribute('style');
  element.setAttribute('style', own ? `${text};${own}` : text);
}
