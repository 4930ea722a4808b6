import { Copy, Download, ListTree } from 'lucide-react';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useReading } from '@/core/reading';
import { Button } from '@/design/controls/button';
import { EmptyNotice, LoadFailure, LoadingComponent } from '@/design/controls/loading';
import { GeneralPopover } from '@/design/controls/popover';
import { useCopy } from '@/design/controls/text';
import { StreamMarkdownWrapper } from '@/design/markdown';
import { emitCrossPlatformEvent } from '@/platform/events';
import { saveFileFromArrayBuffer } from '@/platform/files';
import { useKeptScroll } from '../kept-scroll';
import { getReportPreviewTitleFromMarkdown } from '../report-title';
import type { ReportReaderProps } from '../slots';

import { readReport } from './read-report';
import styles from './report.module.css';

interface Heading {
  text: string;
  depth: number;
}

/** A report as a page to read, with its chapters at hand. */
export function ReportReader(props: ReportReaderProps) {
  const { reportKey, text, isWriting, mode, onText } = props;
  const keep = useEffectEvent(onText);
  const isMissing = !isWriting && !text && reportKey !== '';
  const { data, isLoading, failure, retry } = useReading(
    isMissing ? ['report', mode, reportKey] : null,
    () => readReport(reportKey, mode),
    { forGuests: mode === 'sharing' },
  );
  useEffect(() => {
    if (data) keep(data);
  }, [data]);

  const shown = text || data;
  if (!shown) {
    if (isWriting) return <LoadingComponent isModal={false} displayText="报告正在生成中..." />;
    if (isLoading) return <LoadingComponent isModal={false} displayText="报告加载中..." />;
    if (failure) return <LoadFailure fills text="报告加载失败" onRetry={retry} />;
    return <EmptyNotice text="这份报告没有内容" />;
  }
  return <Page {...props} text={shown} />;
}

function Page(props: ReportReaderProps & { text: string }) {
  const { title, text, isWriting, mode, sourceChatId, onTitle } = props;
  const ownTitle = isWriting ? '' : getReportPreviewTitleFromMarkdown(text, '');
  const tellTitle = useEffectEvent(onTitle);
  useEffect(() => {
    if (ownTitle) tellTitle(ownTitle);
  }, [ownTitle]);
  const page = useRef<HTMLDivElement>(null);
  const scroller = useKeptScroll();
  const headings = () => [...(page.current?.querySelectorAll<HTMLElement>('h1, h2, h3') ?? [])];
  const [chapters, setChapters] = useState<Heading[] | null>(null);

  const showChapters = (isOpen: boolean) =>
    setChapters(
      isOpen
        ? headings().map(({ textContent, tagName }) => ({ text: textContent, depth: Number(tagName[1]) }))
        : null,
    );
  const copy = useCopy();
  const save = () =>
    saveFileFromArrayBuffer({
      filename: `${title.replace(/[\\/:*?"<>|]/g, ' ').trim() || '报告'}.md`,
      mimeType: 'text/markdown',
      arrayBuffer: new TextEncoder().encode(text).buffer,
    });
  return (
    <div ref={page} className={styles.reader}>
      <div className={styles.tools}>
        <GeneralPopover
          visible={chapters !== null}
          onOpenChange={showChapters}
          placement="bottom-start"
          content={
            <ol className={styles.chapters} aria-label="目录">
              {chapters?.map(({ text: chapter, depth }, at) => (
                // oxlint-disable-next-line react/no-array-index-key -- chapters may share a name, their places differ
                <li key={at} data-depth={depth}>
                  <button
                    type="button"
                    onClick={() => {
                      setChapters(null);
                      headings()[at]?.scrollIntoView({ behavior: 'smooth', block: 'start' });
                    }}
                  >
                    {chapter}
                  </button>
                </li>
              ))}
              {chapters?.length ? null : <li>这份报告没有章节</li>}
            </ol>
          }
        >
          <Button
            tone="quiet"
            size="small"
            Icon={ListTree}
            aria-expanded={chapters !== null}
            onClick={() => showChapters(!chapters)}
          >
            目录
          </Button>
        </GeneralPopover>
        {sourceChatId === null ? null : (
          <Button
            tone="quiet"
            size="small"
            onClick={() => emitCrossPlatformEvent('chat:openConversation', { chatId: Number(sourceChatId) })}
          >
            返回原对话
          </Button>
        )}
        <span className={styles.state} role="status">
          {isWriting ? '生成中…' : ''}
        </span>
        <Button tone="quiet" size="small" Icon={Copy} disabled={isWriting} onClick={() => void copy(text)}>
          复制
        </Button>
        <Button tone="quiet" size="small" Icon={Download} disabled={isWriting} onClick={() => void save()}>
          下载
        </Button>
      </div>
      {/* A long report is scrolled by keyboard too. */}
      {/* oxlint-disable-next-line jsx-a11y/no-noninteractive-tabindex */}
      <section ref={scroller} className={styles.page} tabIndex={0} data-sw-ring="inset" aria-label={title}>
        <StreamMarkdownWrapper
          content={text}
          isVerySmallScreen={false}
          fontSize={14}
          mode={mode}
          deferMermaidRender={isWriting}
        />
      </section>
    </div>
  );
}
