import { memo, useLayoutEffect, useRef, useState } from 'react';
import { retryUntilLoaded } from '@/platform/later-part';
import styles from './markdown.module.css';

type Katex = typeof import('katex').default;
let katex: Katex | null = null;
let loading: Promise<void> | null = null;

/** Loads KaTeX and its fonts when the first formula is shown. */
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

/** Rendered formulas; the same one is often repeated in a text. */
const cache = new Map<string, DocumentFragment>();
const MAX_CACHED = 200;

function renderFormula(engine: Katex, tex: string, display: boolean): DocumentFragment {
  const key = `${display}${tex}`;
  const cached = cache.get(key);
  if (cached) return cached;
  const box = document.createElement('span');
  try {
    engine.render(tex, box, {
      displayMode: display,
      // Without MathML, whose layout takes longer than the formula itself; screen readers get the source.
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
  if (cache.size >= MAX_CACHED) cache.clear();
  cache.set(key, formula);
  return formula;
}

/** A formula. Shows its source while KaTeX is loading and for invalid formulas. */
export const Formula = memo(function Formula({ tex, display }: { tex: string; display: boolean }) {
  const box = useRef<HTMLSpanElement>(null);
  const [ready, setReady] = useState(katex !== null);

  useLayoutEffect(() => {
    const element = box.current;
    if (!element) return;
    if (!katex) {
      element.textContent = tex;
      let isMounted = true;
      void retryUntilLoaded(loadKatex).then(() => isMounted && setReady(true));
      return () => {
        isMounted = false;
      };
    }
    element.replaceChildren(renderFormula(katex, tex, display).cloneNode(true));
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
