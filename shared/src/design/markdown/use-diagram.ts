import { useEffect, useId, useRef, useState } from 'react';
import { useThemeColorsSafe } from '@/design/theme/theme-context';
import { useSettled } from '@/platform/use-settled';
import { drawDiagram } from './draw-diagram';

const SETTLE_MS = 300;
/** Waits before a drawing is tried again for which a part of the renderer could not be fetched. */
const FETCH_AGAIN_MS = [3000, 10_000, 30_000, 60_000];

/** The drawing of a diagram's text: the last good one while a newer text is wrong or still being drawn. */
export function useDiagram(content: string, draws: boolean): { svg: string | null; failed: boolean } {
  const id = `mermaid-${useId().replace(/\W/g, '')}`;
  const { BG_3 } = useThemeColorsSafe();
  const source = useSettled(content, SETTLE_MS);
  const latest = useRef(0);
  const [svg, setSvg] = useState<string | null>(null);
  const [failedSource, setFailedSource] = useState<string | null>(null);

  useEffect(() => {
    if (!draws || !source.trim()) return undefined;
    const drawing = (latest.current += 1);
    const isLatest = () => latest.current === drawing;
    let timer: ReturnType<typeof setTimeout> | undefined;
    // A name of its own: the box of one that is still being drawn must not go with this one's.
    const name = `${id}-${drawing}`;
    const draw = (tries: number): void =>
      void drawDiagram(name, source, BG_3).then(
        (drawn) => {
          if (!isLatest()) return;
          setSvg(drawn);
          setFailedSource(null);
        },
        (error: unknown) => {
          console.error('Mermaid rendering error:', error);
          if (!isLatest()) return;
          setFailedSource(source);
          // Browsers tell of a module that did not arrive with this kind of error.
          const wait = error instanceof TypeError ? FETCH_AGAIN_MS[tries] : undefined;
          if (wait) timer = setTimeout(() => draw(tries + 1), wait);
        },
      );
    draw(0);
    return () => {
      latest.current += 1;
      clearTimeout(timer);
    };
  }, [draws, source, id, BG_3]);

  return { svg, failed: svg === null && failedSource === source };
}
