type SelectionEnd = [node: Node, offset: number];

/** The text offset of a selection end within the box; null for an end outside. */
function getTextOffset(box: Element, [node, offset]: SelectionEnd): number | null {
  if (!box.contains(node)) return null;
  const before = document.createRange();
  before.setStart(box, 0);
  before.setEnd(node, offset);
  return before.toString().length;
}

/**
 * Finds the position of a text offset. Between two text nodes, a selection starts in the second one and ends in the
 * first one, so that it does not include a neighbouring table cell.
 */
function findPosition(box: Element, textOffset: number, isStart: boolean): SelectionEnd | null {
  const texts = document.createTreeWalker(box, NodeFilter.SHOW_TEXT);
  let end: SelectionEnd | null = null;
  for (let remaining = textOffset; texts.nextNode();) {
    const { length } = texts.currentNode as Text;
    end = [texts.currentNode, Math.min(remaining, length)];
    if (remaining < length || (remaining === length && !isStart)) return end;
    remaining -= length;
  }
  return end;
}

/** Cached until the selection changes, because reading it forces a layout. */
let isCached = false;
let isSelected = false;
function hasSelection(): boolean {
  if (isCached) return isSelected;
  document.addEventListener('selectionchange', () => (isCached = false), { once: true });
  isCached = true;
  isSelected = getSelection()?.isCollapsed === false;
  return isSelected;
}

/**
 * Saves the selection in a streaming text before it changes: the browser resets selection ends in changed text nodes.
 * Returns a function that restores it after the change.
 */
export function preserveSelection(box: Element | null): (() => void) | null {
  if (!box || !hasSelection()) return null;
  const selection = getSelection();
  if (!selection?.anchorNode || !selection.focusNode || selection.isCollapsed) return null;
  const ends: SelectionEnd[] = [
    [selection.anchorNode, selection.anchorOffset],
    [selection.focusNode, selection.focusOffset],
  ];
  const { startContainer, startOffset } = selection.getRangeAt(0);
  const offsets = ends.map((end) => getTextOffset(box, end));
  if (offsets.every((offset) => offset === null)) return null;
  return () => {
    const { anchorNode, anchorOffset, focusNode, focusOffset } = selection;
    const current = [anchorNode, anchorOffset, focusNode, focusOffset];
    if (ends.flat().every((value, index) => value === current[index])) return;
    const [anchor, focus] = ends.map((end, index) => {
      const offset = offsets[index] ?? null;
      const isStart = end[0] === startContainer && end[1] === startOffset;
      return offset === null ? end : findPosition(box, offset, isStart);
    });
    if (anchor && focus) selection.setBaseAndExtent(...anchor, ...focus);
  };
}
