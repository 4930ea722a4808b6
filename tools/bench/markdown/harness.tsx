import { useLayoutEffect, useRef, useState, type ReactNode } from 'react';
import { createRoot } from 'react-dom/client';
import { plainText, richText } from './texts';

export type Renderer = (props: { text: string; done: boolean }) => ReactNode;

export interface Figures {
  /** Frames in which new text appeared. */
  frames: number;
  /** Longest time from one frame to the next, in ms. */
  gap: number;
  /** Age of the oldest text that had not been drawn before, when it was drawn, in ms. */
  age: number;
  characters: number;
}

const TICK_MS = 16;

/** Watches how much text stands in an element and which serial number was drawn last, at the cost of the changes. */
function watch(element: Element) {
  const seen = { length: 0, serial: -1 };
  const measure = (text: string, sign: 1 | -1) => {
    seen.length += text.length * sign;
    if (sign < 0) return;
    for (const [serial] of text.matchAll(/1\d{5}/g))
      seen.serial = Math.max(seen.serial, Number(serial) - 100_000);
  };
  const observer = new MutationObserver((records) => {
    for (const { type, target, oldValue, addedNodes, removedNodes } of records) {
      if (type === 'characterData') {
        measure(target.nodeValue ?? '', 1);
        measure(oldValue ?? '', -1);
      }
      for (const node of addedNodes) measure(node.textContent ?? '', 1);
      for (const node of removedNodes) measure(node.textContent ?? '', -1);
    }
  });
  observer.observe(element, {
    childList: true,
    characterData: true,
    characterDataOldValue: true,
    subtree: true,
  });
  return { seen, stop: () => observer.disconnect() };
}

/** Lets a text arrive by the clock, as a socket would deliver it, and hands it on once a frame. */
async function stream(
  { text, serials }: { text: string; serials: number[] },
  duration: number,
  show: (text: string, done: boolean) => void,
): Promise<Figures> {
  const live = document.getElementById('live');
  if (!live) throw new Error('nothing to watch');
  show('', false);
  await new Promise((resolve) => setTimeout(resolve, 300));
  const { seen, stop } = watch(live);
  const start = performance.now();
  const arrival = (serial: number) => start + ((serials[serial] ?? text.length) / text.length) * duration;
  let frames = 0;
  let gap = 0;
  let age = 0;
  let last = start;
  let drawn = { ...seen };
  let known = -1;
  let length = seen.length;
  let shown = 0;
  await new Promise<void>((resolve) => {
    const frame = () => {
      const now = performance.now();
      gap = Math.max(gap, now - last);
      last = now;
      // What the former frame drew is certainly to be seen by now.
      if (drawn.serial > known) age = Math.max(age, now - arrival(known + 1));
      if (drawn.length > length || drawn.serial > known) frames += 1;
      known = Math.max(known, drawn.serial);
      length = drawn.length;
      drawn = { ...seen };
      if (known >= serials.length - 1 || now > start + duration * 2) return resolve();
      const ticks = Math.floor((now - start) / TICK_MS);
      const arrived = Math.min(text.length, Math.round((ticks * TICK_MS * text.length) / duration));
      if (arrived > shown) {
        shown = arrived;
        show(text.slice(0, arrived), arrived === text.length);
      }
      requestAnimationFrame(frame);
      return undefined;
    };
    requestAnimationFrame(frame);
  });
  stop();
  return { frames, gap, age, characters: live.textContent?.length ?? 0 };
}

declare global {
  interface Window {
    runBench?: (kind: 'plain' | 'rich', length: number, duration: number) => Promise<Figures>;
  }
}

export function mount(Draw: Renderer, around: (page: ReactNode) => ReactNode = (page) => page): void {
  let set: (state: { text: string; done: boolean }) => void = () => {};
  function Page() {
    const [state, setState] = useState({ text: '', done: false });
    const box = useRef<HTMLDivElement>(null);
    // Follows the text as a chat does: after the frame's own layout, never by forcing another.
    useLayoutEffect(() => {
      set = setState;
      const { current } = box;
      const live = current?.firstElementChild;
      if (!current || !live) return undefined;
      const observer = new ResizeObserver(() => current.scrollTo(0, 1e9));
      observer.observe(live);
      return () => observer.disconnect();
    }, []);
    return (
      <div
        ref={box}
        style={{ height: 760, width: 860, overflow: 'auto', font: '16px/1.7 "Noto Sans CJK SC"' }}
      >
        <div id="live">
          <Draw {...state} />
        </div>
      </div>
    );
  }
  const root = document.getElementById('root');
  if (root) createRoot(root).render(around(<Page />));
  window.runBench = (kind, length, duration) =>
    stream((kind === 'rich' ? richText : plainText)(length), duration, (text, done) => set({ text, done }));
}
