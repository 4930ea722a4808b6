import { useInsertionEffect, useState, type ReactNode } from 'react';
import { createPortal } from 'react-dom';
import { Layer } from '@/design/tokens';
import { nextOrder } from './overlay-stack';
import { fadeOutCopy } from './fade-out';
import styles from './overlay.module.css';

interface Host {
  element: HTMLElement;
  order: number;
  layer: number;
}
const hosts: Host[] = [];

/** Ensures that later overlays are above earlier ones, whatever their layer. Toasts and tooltips stay on top. */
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
 * Renders its children above the page. `layer` is a name of the `Layer` table or a number. The direct children are
 * excluded from the window's drag region, which would intercept their clicks. Mount it when the overlay opens: the
 * mount order determines the stacking.
 */
export function OverlayPortal({
  layer,
  fades = false,
  children,
}: {
  layer: keyof typeof Layer | number;
  /** Fades out on unmount. */
  fades?: boolean;
  children?: ReactNode;
}) {
  const [{ element, order }] = useState(createHost);
  const height = typeof layer === 'number' ? layer : Layer[layer];
  // An insertion effect is cleaned up first on unmount, while the elements are still in the page.
  useInsertionEffect(() => (fades ? () => fadeOutCopy(element) : undefined), [element, fades]);
  // Before layout effects, because a field with autofocus must already be in the page.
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
    // React events bubble to the component that opened the overlay: a click in a dialog must not press the card behind.
    // oxlint-disable-next-line jsx-a11y/no-static-element-interactions, jsx-a11y/click-events-have-key-events
    <div className={styles['edge']} onClick={(event) => event.stopPropagation()}>
      {children}
    </div>,
    element,
  );
}
