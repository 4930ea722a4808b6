import { memo, useState, type MouseEvent } from 'react';
import styles from './diagram.module.css';
import { preprocessContent } from './preprocess-content';
import { VIEW_MODE_OPTIONS, VIEW_MODE_TRACK_PADDING, type DiagramView } from './settings';
import { useDiagram } from './use-diagram';
import { isOpenable, useOpenExternalUrl } from '@/design/controls/external-link';

function ViewSwitch({ view, onChange }: { view: DiagramView; onChange: (view: DiagramView) => void }) {
  return (
    <div className={styles.switchRow} data-no-picture>
      <div className={styles.switch} style={{ padding: VIEW_MODE_TRACK_PADDING }} data-view={view}>
        {VIEW_MODE_OPTIONS.map(({ key, label }) => (
          <button key={key} type="button" aria-pressed={key === view} onClick={() => onChange(key)}>
            {label}
          </button>
        ))}
      </div>
    </div>
  );
}

interface DiagramProps {
  content: string;
  isVerySmallScreen: boolean;
  deferRender?: boolean;
}

/** A diagram with a switch to its source. */
export const MermaidDiagram = memo(function MermaidDiagram({
  content,
  isVerySmallScreen,
  deferRender = false,
}: DiagramProps) {
  const [view, setView] = useState<DiagramView>('diagram');
  const { svg, failed } = useDiagram(content, !deferRender && view === 'diagram');
  const openExternalUrl = useOpenExternalUrl();

  // Links in an SVG would navigate the whole client away; the middle button opens links as well.
  const openLink = (event: MouseEvent) => {
    const link = (event.target as Element).closest('a');
    if (!link || event.button > 1) return;
    event.preventDefault();
    const href = link.getAttribute('href') ?? link.getAttribute('xlink:href') ?? '';
    if (isOpenable(href)) openExternalUrl(href);
  };

  return (
    <div className={styles.box} data-small={isVerySmallScreen || undefined}>
      <ViewSwitch view={view} onChange={setView} />
      {view === 'source' ? (
        <pre className={styles.source}>{preprocessContent(content).trim()}</pre>
      ) : failed ? (
        <div className={styles.view}>
          <span className={styles.failed}>图表暂无法显示</span>
        </div>
      ) : deferRender || (svg === null && content.trim() !== '') ? (
        <div className={styles.view} aria-busy="true">
          <span className={styles.waiting}>图表生成中...</span>
        </div>
      ) : (
        // Mermaid sanitizes its output in strict mode.
        <div
          className={styles.view}
          onClickCapture={openLink}
          onAuxClickCapture={openLink}
          dangerouslySetInnerHTML={{ __html: svg ?? '' }}
        />
      )}
    </div>
  );
});
