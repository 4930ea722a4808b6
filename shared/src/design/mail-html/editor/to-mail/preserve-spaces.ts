/** Replaces consecutive spaces by non-breaking ones, as HTML collapses them. */
export function preserveSpaces(body: HTMLElement): void {
  const texts = body.ownerDocument.createTreeWalker(body, NodeFilter.SHOW_TEXT);
  while (texts.nextNode()) {
    const text = texts.currentNode as Text;
    if (text.data.includes('  ')) text.data = text.data.replace(/ (?= )/g, '\u00A0');
  }
}
