import { useEffect, useId, useRef, useState } from 'react';
import { useThemeColorsSafe } from '@/design/theme/use-theme';
import { useDebouncedText } from '@/platform/use-debounced-text';
import { renderDiagram } from './render-diagram';

const DEBOUNCE_MS = 300;
/** Retry delays after mermaid could not be loaded. */
const RETRY_DELAYS_MS = [3000, 10_000, 30_000, 60_000];

/** Renders a diagram. Returns the last valid SVG while a newer source is invalid or still rendering. */
export function useDiagram(content: string, isEnabled: boolean): { svg: string | null; failed: boolean } {
  const id = `mermaid-${useId().replace(/\W/g, '')}`;
  const { BG_3 } = useThemeColorsSafe();
  const source = useDebouncedText(content, DEBOUNCE_MS);
  const latest = useRef(0);
  const [svg, setSvg] = useState<string | null>(null);
  const [failedSource, setFailedSource] = useState<string | null>(null);

  useEffect(() => {
    if (!isEnabled || !source.trim()) return undefined;
    const version = (latest.current += 1);
    const isLatest = () => latest.current === version;
    let timer: ReturnType<typeof setTimeout> | undefined;
    // A unique id, as the cleanup after this rendering must not affect one that is still running.
    const name = `${id}-${version}`;
    const render = (attempt: number): void =>
      void renderDiagram(name, source, BG_3).then(
        (markup) => {
          if (!isLatest()) return;
          setSvg(markup);
          setFailedSource(null);
        },
        (error: unknown) => {
          console.error('Mermaid rendering error:', error);
          if (!isLatest()) return;
          setFailedSource(source);
          // Browsers report modules that could not be loaded as a TypeError.
          const delay = error instanceof TypeError ? RETRY_DELAYS_MS[attempt] : undefined;
          if (delay) timer = setTimeout(() => render(attempt + 1), delay);
        },
      );
    render(0);
    return () => {
      latest.current += 1;
      clearTimeout(timer);
    };
  }, [isEnabled, source, id, BG_3]);

  return { svg, failed: svg === null && failedSource === source };
}
