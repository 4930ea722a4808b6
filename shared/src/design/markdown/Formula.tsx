import { memo, useLayoutEffect, useRef, useState } from 'react';
import { untilFetched } from '@/platform/later-part';
import styles from './markdown.module.css';

type Katex = typeof import('katex').default;
let katex: Katex | null = null;
let loading: Promise<void> | null = null;

/** The formula engine with its fonts, fetched when the first formula is shown. */
export const loadKatex = (): Promise<void> =>
  (loading ??= Promise.all([import('katex'), import('katex/dist/katex.min.css')]).then(
    ([module]) => {
      katex = module.default;
    },
    (error: unknown) => {
      loading = null;
      throw error;
    },
  ));

/** Formulas repeat their signs: "$t$" may stand in a text twenty times. */
const drawn = new Map<string, DocumentFragment>();
const MOST_KEPT = 200;

function drawFormula(engine: Katex, tex: string, display: boolean): DocumentFragment {
  const key = `${display}${tex}`;
  const known = drawn.get(key);
  if (known) return known;
  const box = document.createElement('span');
  try {
    engine.render(tex, box, {
      displayMode: display,
      // A second form for screen readers takes longer to lay out than the formula itself; they are given its source.
      output: 'html',
      throwOnError: true,
      strict: 'ignore',
      trust: false,
      maxExpand: 200,
      maxSize: 20,
    });
  } catch {
    box.textContent = tex;
  }
  const formula = document.createDocumentFragment();
  formula.append(...box.childNodes);
  if (drawn.size >= MOST_KEPT) drawn.clear();
  drawn.set(key, formula);
  return formula;
}

/** A formula; its source until the engine is there, and where the source is wrong. */
export const Formula = memo(function Formula({ tex, display }: { tex: string; display: boolean }) {
  const box = useRef<HTMLSpanElement>(null);
  const [ready, setReady] = useState(katex !== null);

  useLayoutEffect(() => {
    const element = box.current;
    if (!element) return;
    if (!katex) {
      element.textContent = tex;
      let here = true;
      void untilFetched(loadKatex).then(() => here && setReady(true));
      return () => {
        here = false;
      };
    }
    element.replaceChildren(drawFormula(katex, tex, display).cloneNode(true));
    return undefined;
  }, [tex, display, ready]);

  return (
    <span
      ref={box}
      role="math"
      aria-label={tex}
      className={display ? styles.displayFormula : styles.inlineFormula}
    />
  );
});
