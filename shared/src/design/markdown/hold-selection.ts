type End = [node: Node, offset: number];

/** How many characters of the box stand before an end of the selection; nothing for an end outside of it. */
function charactersBefore(box: Element, [node, offset]: End): number | null {
  if (!box.contains(node)) return null;
  const before = document.createRange();
  before.setStart(box, 0);
  before.setEnd(node, offset);
  return before.toString().length;
}

/** Between two texts a selection starts in the second and ends in the first: not in the neighbouring cell of a table. */
function endAfter(box: Element, characters: number, starts: boolean): End | null {
  const texts = document.createTreeWalker(box, NodeFilter.SHOW_TEXT);
  let end: End | null = null;
  for (let left = characters; texts.nextNode();) {
    const { length } = texts.currentNode as Text;
    end = [texts.currentNode, Math.min(left, length)];
    if (left < length || (left === length && !starts)) return end;
    left -= length;
  }
  return end;
}

/** Asking for the selection lays the page out, so it is asked for again only after it has changed. */
let isAsked = false;
let isSelected = false;
function hasSelection(): boolean {
  if (isAsked) return isSelected;
  document.addEventListener('selectionchange', () => (isAsked = false), { once: true });
  isAsked = true;
  isSelected = getSelection()?.isCollapsed === false;
  return isSelected;
}

/**
 * Whoever selects in a text that is still being written would lose the selection with the next word: the browser takes an
 * end that stands in a changed text back to its beginning. Gives the way to restore it after the change.
 */
export function holdSelection(box: Element | null): (() => void) | null {
  if (!box || !hasSelection()) return null;
  const selection = getSelection();
  if (!selection?.anchorNode || !selection.focusNode || selection.isCollapsed) return null;
  const ends: End[] = [
    [selection.anchorNode, selection.anchorOffset],
    [selection.focusNode, selection.focusOffset],
  ];
  const { startContainer, startOffset } = selection.getRangeAt(0);
  const places = ends.map((end) => charactersBefore(box, end));
  if (places.every((place) => place === null)) return null;
  return () => {
    const { anchorNode, anchorOffset, focusNode, focusOffset } = selection;
    const now = [anchorNode, anchorOffset, focusNode, focusOffset];
    if (ends.flat().every((value, at) => value === now[at])) return;
    const [anchor, focus] = ends.map((end, at) => {
      const place = places[at] ?? null;
      const starts = end[0] === startContainer && end[1] === startOffset;
      return place === null ? end : endAfter(box, place, starts);
    });
    if (anchor && focus) selection.setBaseAndExtent(...anchor, ...focus);
  };
}
