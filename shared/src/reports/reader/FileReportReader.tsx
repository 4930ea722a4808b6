import { useMemo, useRef, useState, type CSSProperties } from 'react';
import { useOnLayout } from '@/design/controls/layout-event';
import { StreamMarkdownWrapper } from '@/design/markdown';
import { copySelected } from '@/design/markdown/copy-selection';
import {
  clampTocWidth,
  PAGE_TOC_CLAMP,
  resolveFileReportTocMode,
  SIDEBAR_TOC_CLAMP,
  type ReaderVariant,
} from './contents-width';
import { FileReportToc } from './FileReportToc';
import { FileReportTocRail } from './FileReportTocRail';
import { parseFileReportHeadings } from './headings';
import styles from './reader.module.css';
import { useFileReportToc } from './use-file-report-toc';
import { useFollowWriting } from './use-follow-writing';

interface FileReportReaderProps {
  /** Markdown. */
  content: string;
  /** Names the report; whoever opens it again goes on where they left. */
  contentKey: string;
  /** What screen readers call the text. */
  label: string;
  variant?: ReaderVariant;
  isVerySmallScreen?: boolean;
  /** Shared reports open their links to stored files on the web site. */
  mode?: 'normal' | 'sharing';
  /** More is coming; its end is kept in sight. */
  isWriting?: boolean;
}

/** A report to read, with its chapters beside it: as contents, or as a rail of bars where it is narrow. */
export function FileReportReader(props: FileReportReaderProps) {
  const { content, contentKey, label, variant = 'page', isWriting = false } = props;
  const reader = useRef<HTMLDivElement>(null);
  const scroller = useRef<HTMLElement>(null);
  const headings = useMemo(() => parseFileReportHeadings(content), [content]);
  const { active, refreshActive, scrollToHeading } = useFileReportToc({ scroller, headings, contentKey });
  useFollowWriting(scroller, isWriting);

  const [measured, setMeasured] = useState(0);
  useOnLayout(reader, ({ nativeEvent: { layout } }) => {
    setMeasured(Math.round(layout.width));
    refreshActive();
  });
  const width = measured || window.innerWidth;
  const mode = resolveFileReportTocMode(width, variant, headings.length);
  const clamp = variant === 'sidebar' ? SIDEBAR_TOC_CLAMP : PAGE_TOC_CLAMP;
  const [wanted, setWanted] = useState(clamp.defaultWidth);
  const room: CSSProperties = {
    gap: clamp.columnGap,
    paddingInline: clamp.horizontalPadding / 2,
  };
  return (
    <div ref={reader} className={styles.reader} style={room} data-variant={variant}>
      <section
        ref={scroller}
        className={styles.body}
        // A long report is scrolled by keyboard too.
        // oxlint-disable-next-line jsx-a11y/no-noninteractive-tabindex
        tabIndex={0}
        data-sw-ring="inset"
        data-contents={mode}
        aria-label={label}
      >
        <div data-reading className={styles.text} onCopy={copySelected}>
          <StreamMarkdownWrapper
            content={content}
            isVerySmallScreen={props.isVerySmallScreen ?? false}
            fontSize={variant === 'sidebar' ? 14 : 15}
            mode={props.mode}
            deferMermaidRender={isWriting}
          />
        </div>
      </section>
      {mode === 'full' ? (
        <FileReportToc
          headings={headings}
          active={active}
          onPressHeading={scrollToHeading}
          width={clampTocWidth(wanted, width, clamp)}
          readerWidth={width}
          clamp={clamp}
          onResize={setWanted}
        />
      ) : null}
      {mode === 'rail' ? (
        <FileReportTocRail
          headings={headings}
          active={active}
          compact={variant === 'sidebar'}
          availableWidth={width}
          onPressHeading={scrollToHeading}
        />
      ) : null}
    </div>
  );
}
