/**
 * Adjusts the height of text boxes to their content, for browsers without `field-sizing`: Firefox and older
 * versions of others.
 */
function fitHeight(box: HTMLTextAreaElement): void {
  const style = getComputedStyle(box);
  if (!style.getPropertyValue('--grows')) return;
  const border = style.boxSizing === 'border-box' ? box.offsetHeight - box.clientHeight : 0;
  const { scrollTop, parentElement: parent } = box;
  if (!parent) return;
  // Keeps the surrounding layout in place while the height is measured.
  const { minHeight } = parent.style;
  parent.style.minHeight = `${parent.offsetHeight}px`;
  const isInColumn = getComputedStyle(parent).flexDirection === 'column';
  Object.assign(box.style, { flex: isInColumn ? 'none' : '', height: '0' });
  const height = `${box.scrollHeight + border}px`;
  Object.assign(box.style, { flex: '', height, flexBasis: isInColumn ? height : '' });
  parent.style.minHeight = minHeight;
  box.scrollTop = scrollTop;
}

const boxesIn = (node: Node | null): Iterable<HTMLTextAreaElement> => {
  if (node instanceof HTMLTextAreaElement) return [node];
  return node instanceof Element ? node.querySelectorAll('textarea') : [];
};

export function growTextBoxes(): void {
  for (const box of boxesIn(document.body)) fitHeight(box);
  document.addEventListener('input', ({ target }) => {
    if (target instanceof HTMLTextAreaElement) fitHeight(target);
  });
  // Text inserted by the page also changes the child nodes of a text box.
  new MutationObserver((changes) => {
    for (const { target, addedNodes } of changes) {
      const box = target instanceof HTMLTextAreaElement ? target : target.parentNode;
      if (box instanceof HTMLTextAreaElement) fitHeight(box);
      else for (const node of addedNodes) for (const added of boxesIn(node)) fitHeight(added);
    }
  }).observe(document.body, { childList: true, characterData: true, subtree: true });
}
