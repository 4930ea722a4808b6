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
  /** Identifies the report; its scroll position is restored under this key. */
  contentKey: string;
  /** Label for screen readers. */
  label: string;
  variant?: ReaderVariant;
  isVerySmallScreen?: boolean;
  /** In shared reports, links to stored files open on the web site. */
  mode?: 'normal' | 'sharing';
  /** The text is still growing; the reader scrolls along. */
  isWriting?: boolean;
}

/** Shows a report with its table of contents: a list beside the text, or a narrow rail of bars. */
export function FileReportReader(props: FileReportReaderProps) {
  const { content, contentKey, label, variant = 'page', isWriting = false } = props;
  const reader = useRef<HTMLDivElement>(null);
  const scroller = useRef<HTMLElement>(null);
  const headings = useMemo(() => parseFileReportHeadings(content), [content]);
  const { active, refreshActive, scrollToHeading } = useFileReportToc({ scroller, headings, contentKey });
  useFollowWriting(scroller, isWriting);

  const [measuredWidth, setMeasuredWidth] = useState(0);
  useOnLayout(reader, ({ nativeEvent: { layout } }) => {
    setMeasuredWidth(Math.round(layout.width));
    refreshActive();
  });
  const width = measuredWidth || window.innerWidth;
  const tocMode = resolveFileReportTocMode(width, variant, headings.length);
  const tocLayout = variant === 'sidebar' ? SIDEBAR_TOC_CLAMP : PAGE_TOC_CLAMP;
  const [tocWidth, setTocWidth] = useState(tocLayout.defaultWidth);
  const spacing: CSSProperties = {
    gap: tocLayout.columnGap,
    paddingInline: tocLayout.horizontalPadding / 2,
  };
  return (
    <div ref={reader} className={styles.reader} style={spacing} data-variant={variant}>
      <section
        ref={scroller}
        className={styles.body}
        // Focusable, so that it can be scrolled by keyboard.
        // oxlint-disable-next-line jsx-a11y/no-noninteractive-tabindex
        tabIndex={0}
        data-sw-ring="inset"
        data-contents={tocMode}
        aria-label={label}
      >
        <div data-select-all className={styles.text} onCopy={copySelected}>
          <StreamMarkdownWrapper
            content={content}
            isVerySmallScreen={props.isVerySmallScreen ?? false}
            fontSize={variant === 'sidebar' ? 14 : 15}
            mode={props.mode}
            deferMermaidRender={isWriting}
          />
        </div>
      </section>
      {tocMode === 'full' ? (
        <FileReportToc
          headings={headings}
          active={active}
          onPressHeading={scrollToHeading}
          width={clampTocWidth(tocWidth, width, tocLayout)}
          readerWidth={width}
          layout={tocLayout}
          onResize={setTocWidth}
        />
      ) : null}
      {tocMode === 'rail' ? (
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
