/*
 * Renders one saved report with a header of actions, its text and the rating bar. The page reads
 * the file through useReading, and the children get their values from that one reading. Favorite
 * and RatingBar don't keep the value they change: they report it upwards, changeMeta merges it
 * into the loaded report, and the new meta flows back down. Both change the value first, send the
 * request afterwards and revert it if the service refuses.
 */
import { ArrowUpRight, ArrowLeft, BookOpen, Download } from 'lucide-react';
import { useState } from 'react';
import type { ExportFormat } from '@/conversation/library/export-markdown';
import { setFileFavorite } from '@/conversation/library/file-library';
import { loadedData, useReading } from '@/core/reading';
import { Button } from '@/design/controls/button';
import { LoadFailure, LoadingComponent } from '@/design/controls/loading';
import { ActionMenu, buttonTrigger } from '@/design/controls/menu';
import { useToast } from '@/design/theme';
import { emitCrossPlatformEvent } from '@/platform/events';
import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES } from '@/routing/paths';
import { FileReportReader } from '@/reports/reader/FileReportReader';
import { useMarkdownExport } from '@/reports/use-markdown-export';
import { FILES_MANAGEMENT_ROUTE } from '../view/address';
import { RatingBar } from './RatingBar';
import { readReportFile, type ReportMeta } from './read-report-file';
import styles from './report.module.css';

const openFiles = () => navigation.navigate(FILES_MANAGEMENT_ROUTE);

/** Shows a report of the file library with its actions. */
export function SavedReport({ fileId }: { fileId: string | null }) {
  // Without an id the key is null, and the error text below then reports the missing id.
  const reading = useReading(fileId ? ['report file', fileId] : null, () => readReportFile(fileId ?? ''));
  const { failure, retry, change } = reading;
  const loaded = loadedData(reading);
  // A deleted report is no longer shown.
  const data = failure?.status === 404 ? undefined : loaded;
  // Merges by spreading, so a key that is present wins even if its value is null. That is how a
  // refused rating is taken back.
  const changeMeta = (meta: Partial<ReportMeta>) =>
    change((report) => ({ ...report, meta: { ...report.meta, ...meta } }));
  // A missing id has its own text, because no request has failed in that case.
  const error = fileId ? failure?.error : '缺少报告标识';

  // Data is checked before the error. A failed refresh therefore keeps the old report and adds a
  // notice with a retry, while a 404 has emptied data above and ends in the error branch. There,
  // retry is left out for a 404 and for a missing id, since repeating can't help.
  let body = <LoadingComponent isModal={false} displayText="正在读取报告…" />;
  if (data)
    body = (
      <>
        {failure ? <LoadFailure text="未能更新，显示的是上次的内容" onRetry={retry} /> : null}
        <div className={styles['reader']}>
          <FileReportReader content={data.content} contentKey={`file ${fileId}`} label={data.meta.name} />
        </div>
        <RatingBar meta={data.meta} onRated={(feedbackType) => changeMeta({ feedbackType })} />
      </>
    );
  else if (error)
    body = (
      <div className={styles['failure']}>
        <LoadFailure fills text={error} onRetry={fileId && failure?.status !== 404 ? retry : undefined} />
        <Button aria-label="返回文件列表" onClick={openFiles}>
          返回文件
        </Button>
      </div>
    );
  // The header is shown in every state, also while loading or after a failure, so its children
  // must accept undefined or empty values.
  return (
    <section className={styles['page']} aria-label="报告预览">
      <header className={styles['head']}>
        <Button
          size="small"
          tone="quiet"
          Icon={ArrowLeft}
          className={styles['back']}
          aria-label="返回文件"
          onClick={openFiles}
        >
          <span>返回文件</span>
        </Button>
        <Breadcrumb name={data?.meta.name} />
        <SourceChat chatId={data?.meta.chatId} />
        <Favorite meta={data?.meta} onChange={(isFavorite) => changeMeta({ isFavorite })} />
        <Export content={data?.content ?? ''} name={data?.meta.name ?? ''} />
      </header>
      {body}
    </section>
  );
}

/**
 * The name is undefined until a report is loaded. The path then ends at "报告", without a trailing
 * slash.
 */
const Breadcrumb = ({ name }: { name: string | undefined }) => (
  <nav className={styles['path']} aria-label="位置">
    <button type="button" onClick={() => navigation.navigate(NAVIGATION_ROUTES.KNOWLEDGE_BASE)}>
      企业档案
    </button>
    <i aria-hidden>/</i>
    <button type="button" onClick={openFiles}>
      文件
    </button>
    <i aria-hidden>/</i>
    <span aria-current="page">报告</span>
    {name ? (
      <>
        <i aria-hidden>/</i>
        <strong className="sw-one-line" title={name} aria-label={`当前报告 ${name}`}>
          {name}
        </strong>
      </>
    ) : null}
  </nav>
);

function SourceChat({ chatId }: { chatId: string | null | undefined }) {
  const toast = useToast();
  const open = () => {
    // The meta holds the id as text, but the event takes a number: '42' is sent as 42.
    if (chatId) emitCrossPlatformEvent('chat:openConversation', { chatId: Number(chatId) });
    else toast.info('这份报告没有来源对话');
  };
  return (
    <Button size="small" Icon={ArrowUpRight} onClick={open}>
      查看原对话
    </Button>
  );
}

interface FavoriteProps {
  meta: ReportMeta | undefined;
  onChange: (isFavorite: boolean) => void;
}
/**
 * Holds only the pending flag. The favourite state itself comes from meta, and a missing meta
 * counts as not favourite and disables the button.
 */
function Favorite({ meta, onChange }: FavoriteProps) {
  const toast = useToast();
  const [isPending, setPending] = useState(false);
  const isFavorite = meta?.isFavorite ?? false;
  // isFavorite keeps the value from before the press throughout this call, even after onChange has
  // caused a new render. Both the revert and the toasts rely on this: starting from true, success
  // says "已取消收藏" and failure restores true.
  const toggle = async () => {
    // Stops a second press from sending an opposite request while the first one is still running.
    if (!meta || isPending) return;
    setPending(true);
    onChange(!isFavorite);
    const { error } = await setFileFavorite(meta.id, !isFavorite);
    setPending(false);
    if (error === undefined) return toast.success(isFavorite ? '已取消收藏' : '已收藏');
    onChange(isFavorite);
    toast.error(isFavorite ? '取消收藏失败，请稍后再试' : '收藏失败，请稍后再试');
  };
  return (
    <Button
      size="small"
      Icon={BookOpen}
      className={styles['favorite']}
      aria-pressed={isFavorite}
      disabled={!meta || isPending}
      onClick={() => void toggle()}
    >
      {isFavorite ? '已收藏' : '收藏'}
    </Button>
  );
}

function Export({ content, name }: { content: string; name: string }) {
  const toast = useToast();
  const [isOpen, setOpen] = useState(false);
  const { running, exportAs } = useMarkdownExport();
  const save = (format: ExportFormat) => {
    // The button is only disabled for an empty text. A report of nothing but line breaks gets this
    // far and leads to the warning.
    if (content.trim()) void exportAs(format, content, name);
    else toast.warning('当前没有可导出的内容');
  };
  return (
    <ActionMenu
      name="导出报告"
      actions={[
        { label: '保存为 PDF', run: () => save('pdf') },
        { label: '保存为 Word 文档', run: () => save('docx') },
      ]}
      open={isOpen}
      onOpenChange={setOpen}
      placement="bottom-end"
      width={160}
    >
      {(trigger) => (
        <Button
          size="small"
          Icon={Download}
          disabled={!content || running !== null}
          {...buttonTrigger(trigger)}
        >
          {running ? '导出中…' : '导出为…'}
        </Button>
      )}
    </ActionMenu>
  );
}
