import { useMemo, type CSSProperties } from 'react';
import { OutlineRail } from '@/design/controls/outline-rail';
import type { ReportHeading } from './headings';
import styles from './reader.module.css';

interface FileReportTocRailProps {
  headings: readonly ReportHeading[];
  active: number;
  compact: boolean;
  availableWidth: number;
  onPressHeading: (chapter: number) => void;
}

/** Table of contents for narrow readers: one bar for each heading, over the edge of the text. */
export function FileReportTocRail(props: FileReportTocRailProps) {
  const { headings, active, compact, availableWidth, onPressHeading } = props;
  const chapters = useMemo(
    () => headings.map(({ text }, index) => ({ key: String(index), text })),
    [headings],
  );
  const preview = Math.round(Math.min(300, Math.max(200, availableWidth - 88)));
  return (
    <div
      className={styles.rail}
      data-compact={compact || undefined}
      style={{ '--preview-width': `${preview}px` } as CSSProperties}
    >
      <OutlineRail
        label="本页目录"
        side="right"
        items={chapters}
        keyOf={({ key }) => key}
        nameOf={({ text }) => text}
        activeIndex={active}
        renderPreview={({ text }) => <strong className={styles.preview}>{text}</strong>}
        onPress={(key) => onPressHeading(Number(key))}
      />
    </div>
  );
}
