/** Several blanks in a row would be one in the mail. */
export function keepBlanks(body: HTMLElement): void {
  const texts = body.ownerDocument.createTreeWalker(body, NodeFilter.SHOW_TEXT);
  while (texts.nextNode()) {
    const text = texts.currentNode as Text;
    if (text.data.includes('  ')) text.data = text.data.replace(/ (?= )/g, '\u00A0');
  }
}
