import { useInsertionEffect, useState, type ReactNode } from 'react';
import { createPortal } from 'react-dom';
import { Layer } from '@/design/tokens';
import { nextOrder } from './escape';
import { fadeOutCopy } from './fade-out';
import styles from './overlay.module.css';

interface Host {
  element: HTMLElement;
  order: number;
  layer: number;
}
const hosts: Host[] = [];

/** What opens later never lies beneath what is already open, whatever its layer; toasts and tooltips stay on top. */
function restack(): void {
  let floor = 0;
  for (const { element, layer } of hosts.toSorted((one, other) => one.order - other.order)) {
    const height = layer >= Layer.toast ? layer : Math.max(layer, floor);
    if (height < Layer.toast) floor = height;
    element.style.zIndex = String(height);
  }
}

function createHost(): Omit<Host, 'layer'> {
  const element = document.createElement('div');
  element.className = styles['host'] ?? '';
  const order = nextOrder();
  element.dataset['overlay'] = String(order);
  return { element, order };
}

/**
 * Draws its children above the page. `layer` is a name of the `Layer` table or a number. The direct children get
 * no drag region: the title bar beneath them would swallow their clicks. Mount it when the overlay opens, so that
 * its place in the stack is that of the opening.
 */
export function OverlayPortal({
  layer,
  fades = false,
  children,
}: {
  layer: keyof typeof Layer | number;
  /** Fades out when it is taken away, instead of vanishing. */
  fades?: boolean;
  children?: ReactNode;
}) {
  const [{ element, order }] = useState(createHost);
  const height = typeof layer === 'number' ? layer : Layer[layer];
  // First in line when the overlay goes: its elements are still in their places.
  useInsertionEffect(() => (fades ? () => fadeOutCopy(element) : undefined), [element, fades]);
  // Before layout effects: a field that takes the focus when it appears must already be in the page.
  useInsertionEffect(() => {
    const host: Host = { element, order, layer: height };
    const above = hosts
      .filter((other) => other.order > order)
      .toSorted((one, other) => one.order - other.order);
    document.body.insertBefore(element, above[0]?.element ?? null);
    hosts.push(host);
    restack();
    return () => {
      hosts.splice(hosts.indexOf(host), 1);
      element.remove();
    };
  }, [element, order, height]);
  return createPortal(
    // React hands a click on to the parts of the page that opened the overlay; a dialog opened from a card must not
    // press that card.
    // oxlint-disable-next-line jsx-a11y/no-static-element-interactions, jsx-a11y/click-events-have-key-events
    <div className={styles['edge']} onClick={(event) => event.stopPropagation()}>
      {children}
    </div>,
    element,
  );
}
