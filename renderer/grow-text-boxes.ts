/**
 * Text boxes grow with what is written in them. The newest browsers do that by themselves; in Firefox and in older ones a
 * long message would be seen a line at a time.
 */
function fit(box: HTMLTextAreaElement): void {
  const style = getComputedStyle(box);
  if (!style.getPropertyValue('--grows')) return;
  const border = style.boxSizing === 'border-box' ? box.offsetHeight - box.clientHeight : 0;
  const { scrollTop, parentElement: around } = box;
  if (!around) return;
  // The page around it must not move while the box is measured.
  const { minHeight } = around.style;
  around.style.minHeight = `${around.offsetHeight}px`;
  const isInColumn = getComputedStyle(around).flexDirection === 'column';
  Object.assign(box.style, { flex: isInColumn ? 'none' : '', height: '0' });
  const height = `${box.scrollHeight + border}px`;
  Object.assign(box.style, { flex: '', height, flexBasis: isInColumn ? height : '' });
  around.style.minHeight = minHeight;
  box.scrollTop = scrollTop;
}

const boxesIn = (node: Node | null): Iterable<HTMLTextAreaElement> => {
  if (node instanceof HTMLTextAreaElement) return [node];
  return node instanceof Element ? node.querySelectorAll('textarea') : [];
};

export function growTextBoxes(): void {
  for (const box of boxesIn(document.body)) fit(box);
  document.addEventListener('input', ({ target }) => {
    if (target instanceof HTMLTextAreaElement) fit(target);
  });
  // What the page itself writes into a box stands as text in its element, too.
  new MutationObserver((changes) => {
    for (const { target, addedNodes } of changes) {
      const box = target instanceof HTMLTextAreaElement ? target : target.parentNode;
      if (box instanceof HTMLTextAreaElement) fit(box);
      else for (const node of addedNodes) for (const added of boxesIn(node)) fit(added);
    }
  }).observe(document.body, { childList: true, characterData: true, subtree: true });
}
