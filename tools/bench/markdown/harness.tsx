import { useLayoutEffect, useState, type ReactNode } from 'react';
import { flushSync } from 'react-dom';
import { createRoot } from 'react-dom/client';
import { DEFAULT_SMOOTH_REVEAL_OPTIONS } from '@/conversation/reveal/reveal-step';
import { FIRST_SERIAL, plainText, richText, type Text } from './texts';

export type Renderer = (props: { text: string; done: boolean }) => ReactNode;

export interface Figures {
  /** Number of frames with new text. */
  frames: number;
  /** Longest time between two frames, in ms. */
  gap: number;
  /** Maximum age of new text when it was painted, in ms. */
  age: number;
  characters: number;
  /** Total duration, in ms. */
  time: number;
}

/**
 * The client reveals an answer at this interval, whatever the network delivers. "?step=16" updates in every
 * frame.
 */
const TICK_MS =
  Number(new URLSearchParams(window.location.search).get('step')) || DEFAULT_SMOOTH_REVEAL_OPTIONS.frameMs;

interface End {
  node: CharacterData | null;
  length: number;
  serial: number;
}
const START: End = { node: null, length: 0, serial: -1 };

/**
 * Returns a function that finds the end of the text and the last serial number in it. It runs in every frame
 * and must be cheap.
 */
function createEndFinder(element: Element): (before: End) => End {
  const walker = document.createTreeWalker(element, NodeFilter.SHOW_TEXT);
  return (before) => {
    walker.currentNode = element;
    const node = walker.lastChild() as CharacterData | null;
    const length = node?.length ?? 0;
    if (node === before.node && length === before.length) return before;
    let { serial } = before;
    for (
      let text: Node | null = node, steps = 0;
      text && steps < 100;
      text = walker.previousNode(), steps += 1
    ) {
      const found = /^.*(1\d{5})/s.exec(text.nodeValue ?? '')?.[1];
      if (!found) continue;
      serial = Math.max(serial, Number(found) - FIRST_SERIAL);
      break;
    }
    return { node, length, serial };
  };
}

/** Simulates a text that arrives over time and passes it to the renderer as the client does. */
async function stream(
  { text, serials }: Text,
  duration: number,
  show: (text: string, done: boolean) => void,
): Promise<Figures> {
  const live = document.getElementById('live');
  if (!live) throw new Error('nothing to watch');
  show('', false);
  await new Promise((resolve) => setTimeout(resolve, 300));
  const start = performance.now();
  const arrival = (serial: number) => start + ((serials[serial] ?? text.length) / text.length) * duration;
  let frames = 0;
  let gap = 0;
  let age = 0;
  let last = start;
  let shown = 0;
  let seen = START;
  let painted = seen;
  const endOf = createEndFinder(live);
  await new Promise<void>((resolve) => {
    const frame = () => {
      const now = performance.now();
      gap = Math.max(gap, now - last);
      last = now;
      // The text found when the previous frame was painted is visible by now.
      if (painted.serial > seen.serial) age = Math.max(age, now - arrival(seen.serial + 1));
      if (painted !== seen) frames += 1;
      seen = painted;
      if (seen.serial >= serials.length - 1 || now > start + duration * 2) return resolve();
      const ticks = Math.floor((now - start) / TICK_MS);
      const arrived = Math.min(text.length, Math.round((ticks * TICK_MS * text.length) / duration));
      if (arrived > shown) {
        shown = arrived;
        show(text.slice(0, arrived), arrived === text.length);
      }
      painted = endOf(seen);
      requestAnimationFrame(frame);
      return undefined;
    };
    requestAnimationFrame(frame);
  });
  return { frames, gap, age, characters: live.textContent?.length ?? 0, time: last - start };
}

declare global {
  interface Window {
    /** With `isShown` false the page is observed as usual, but nothing is rendered. */
    runBench?: (
      kind: 'plain' | 'rich',
      length: number,
      duration: number,
      isShown?: boolean,
    ) => Promise<Figures>;
  }
}

let set: (state: { text: string; done: boolean }) => void = () => {};

function Page({ draw: Draw }: { draw: Renderer }) {
  const [state, setState] = useState({ text: '', done: false });
  useLayoutEffect(() => {
    set = setState;
  }, []);
  // In a reversed column the browser keeps the end of the text visible.
  return (
    <div
      style={{
        display: 'flex',
        flexDirection: 'column-reverse',
        height: 760,
        width: 860,
        overflow: 'auto',
        font: '16px/1.7 "Noto Sans CJK SC"',
      }}
    >
      <div id="live">
        <Draw {...state} />
      </div>
    </div>
  );
}

export function mount(draw: Renderer, around: (page: ReactNode) => ReactNode = (page) => page): void {
  const root = document.getElementById('root');
  if (root) createRoot(root).render(around(<Page draw={draw} />));
  window.runBench = (kind, length, duration, isShown = true) =>
    stream((kind === 'rich' ? richText : plainText)(length), duration, (text, done) => {
      // Synchronous, like updates of the client's stores.
      if (isShown) flushSync(() => set({ text, done }));
    });
}
