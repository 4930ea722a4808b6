import { ContentsList } from '@/design/controls/contents';
import { ResizeHandle } from '@/design/controls/resize-handle';
import { tocWidthLimits, type TocLayout } from './contents-width';
import type { ReportHeading } from './headings';
import styles from './reader.module.css';

interface FileReportTocProps {
  headings: readonly ReportHeading[];
  /** Index of the heading being read. */
  active: number;
  onPressHeading: (chapter: number) => void;
  width: number;
  readerWidth: number;
  layout: TocLayout;
  onResize: (width: number) => void;
}

/** Resizable table of contents beside a report. */
export function FileReportToc(props: FileReportTocProps) {
  const { headings, active, onPressHeading, width, readerWidth, layout, onResize } = props;
  return (
    <nav className={styles.contents} style={{ width }} aria-label="本页目录">
      <ResizeHandle
        label="拖动调整本页目录宽度"
        edge="left"
        className={styles.edge}
        width={width}
        limits={() => tocWidthLimits(readerWidth, layout)}
        onMove={onResize}
      />
      <ContentsList headings={headings} active={active} onPress={onPressHeading} />
    </nav>
  );
}
