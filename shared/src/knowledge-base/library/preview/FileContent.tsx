import { useEffect, useState, type ReactNode } from 'react';
import { fetchFileBlob } from '@/conversation/library/file-bytes';
import type { FileLibraryItem } from '@/conversation/library/types';
import { apiCall, readBody } from '@/core/http';
import { loadedData, useReading, type Reading } from '@/core/reading';
import { Button } from '@/design/controls/button';
import { Spinner } from '@/design/controls/loading';
import { pictureAddress } from '@/platform/files/picture-address';
import { isDesktopHost } from '@/platform/platform';
import { getKnowledgeBasePage } from '../../api/client';
import { KbIcon, type KbIconName } from '../../kit';
import { KbMarkdown } from '../../markdown/KbMarkdown';
import { KbAssetImage } from '../../markdown/pictures/KbAssetImage';
import { CustomsReport } from '../slots';
import { readFileBytes } from '../thumbnails';
import { resolvePreviewKind } from './preview-kind';
import styles from './preview.module.css';

const Loading = ({ text }: { text: string }) => (
  <p role="status">
    <Spinner />
    {text}
  </p>
);
interface UnavailableProps {
  text: string;
  icon?: KbIconName;
  onRetry?: () => unknown;
}
const Unavailable = ({ text, icon = 'file', onRetry }: UnavailableProps) => (
  <p>
    <KbIcon name={icon} size={24} />
    {text}
    {onRetry ? (
      <Button size="small" onClick={() => void onRetry()}>
        重试
      </Button>
    ) : null}
  </p>
);

/** Shows the content of a file if its format is supported. */
export function FileContent({ item }: { item: FileLibraryItem }) {
  const kind = resolvePreviewKind(item);
  const { kb, name, capabilities } = item;
  switch (kind) {
    case 'kb-page':
      return <PageText path={kb?.path ?? ''} changedAt={item.updatedAt} />;
    case 'kb-image':
      return <KbAssetImage path={kb?.path ?? ''} alt={name} maxHeight={240} previewable />;
    case 'file-text':
      return <FileText item={item} />;
    case 'tendata':
      return <Customs id={item.file?.tendataId ?? ''} />;
    case 'file-image':
      return (
        <StoredFile
          item={item}
          loadingText="正在加载图片…"
          errorText="图片暂时读取失败，可下载后查看"
          icon="image"
        >
          {(src, onError) => <img src={src} alt={name} onError={onError} />}
        </StoredFile>
      );
    case 'kb-pdf':
    case 'file-pdf':
      return (
        // `isPdf` forces the PDF type: a file named .pdf could be an HTML page with scripts.
        <StoredFile item={item} isPdf loadingText="正在载入 PDF…" errorText="PDF 暂时读取失败，可下载后查看">
          {(src) => <Pdf src={src} name={name} />}
        </StoredFile>
      );
    default:
      return capabilities?.preview ? (
        <Unavailable text="该格式暂不支持内嵌预览，可下载后查看" />
      ) : (
        <Unavailable icon="alert" text="该格式不支持预览，可下载后查看" />
      );
  }
}

/**
 * Links in a PDF replace the whole page, and the browser's viewer does not work in a sandboxed frame. The desktop client
 * opens them externally; in a browser the preview is only a picture, and the file can be read in its own tab.
 */
function Pdf({ src, name }: { src: string; name: string }) {
  // oxlint-disable-next-line react/iframe-missing-sandbox
  if (isDesktopHost()) return <iframe src={src} title={name} />;
  return (
    <div className={styles['pdf']}>
      {/* oxlint-disable-next-line react/iframe-missing-sandbox */}
      <iframe inert src={`${src}#toolbar=0&navpanes=0`} title={name} />
      <a href={src} target="_blank" rel="noopener">
        <span>在新标签页中阅读</span>
      </a>
    </div>
  );
}

interface TextProps {
  reading: Reading<string>;
  errorText: string;
}
function Text({ reading, errorText }: TextProps) {
  if (reading.state === 'loading') return <Loading text="正在读取正文…" />;
  if (reading.state !== 'data') return <Unavailable text={errorText} onRetry={reading.retry} />;
  return reading.data.trim() ? (
    <div className={styles['text']}>
      <KbMarkdown markdown={reading.data} density="chat" />
    </div>
  ) : (
    <Unavailable text="文件内容为空" />
  );
}

function PageText({ path, changedAt }: { path: string; changedAt: string | null | undefined }) {
  const reading = useReading(['knowledge base', 'preview', path, changedAt], async () => {
    const response = await getKnowledgeBasePage(path);
    return response.success
      ? { ...response, data: response.data.markdown || response.data.content || '' }
      : response;
  });
  return <Text reading={reading} errorText="正文暂时读取失败，可在「知识目录」中打开" />;
}

/**
 * Decodes a text file as UTF-8, else as GBK, Windows-1252 or UTF-16 ("Unicode text" of Excel). GBK and Windows-1252 are
 * told apart by their non-ASCII characters: accented letters stand alone, Chinese characters take two bytes in a row.
 */
async function readText(file: Blob): Promise<string> {
  const content = await file.arrayBuffer();
  const [first, second] = new Uint8Array(content);
  if (first === 0xff && second === 0xfe) return new TextDecoder('utf-16le').decode(content);
  try {
    return new TextDecoder('utf-8', { fatal: true }).decode(content);
  } catch {
    const latin = new TextDecoder('windows-1252').decode(content);
    const count = (pattern: RegExp) => latin.match(pattern)?.length ?? 0;
    const accents = count(/(?<=^|\p{ASCII})\P{ASCII}(?=\p{ASCII}|$)/gu);
    return accents > count(/\P{ASCII}{2,}/gu) ? latin : new TextDecoder('gb18030').decode(content);
  }
}

function FileText({ item }: { item: FileLibraryItem }) {
  const fileId = item.file?.fileId;
  const reading = useReading<string>(['file text', fileId], async () => {
    const blob = typeof fileId === 'number' ? await fetchFileBlob(fileId, item) : null;
    return blob ? { data: await readText(blob), status: 200 } : { error: 'unreadable', status: 500 };
  });
  return <Text reading={reading} errorText="正文暂时读取失败，可下载后查看" />;
}

function Customs({ id }: { id: number | string }) {
  const reading = useReading(['customs report', id], async () =>
    readBody(await apiCall<{ data?: object }>(`/tendata/${encodeURIComponent(id)}`), (body) => body.data),
  );
  const { failure, retry } = reading;
  const data = loadedData(reading);
  if (data)
    return (
      <div className={styles['report']}>
        <CustomsReport data={data} />
      </div>
    );
  return failure ? (
    <Unavailable text="Tendata 数据暂时读取失败，可下载后查看" onRetry={retry} />
  ) : (
    <Loading text="正在读取 Tendata 数据…" />
  );
}

/** The PDF viewer would show a black frame for another format. */
const hasPdfHeader = async (file: Blob): Promise<boolean> =>
  (await file.slice(0, 1024).text()).includes('%PDF-');

/**
 * Creates an address for a file's content: undefined while loading, null after a failure.
 * @param isPdf forces the type PDF, whatever type the service sends
 */
function useFileAddress(item: FileLibraryItem, isPdf: boolean) {
  const [src, setSrc] = useState<string | null>();
  const [attempt, setAttempt] = useState(0);
  const { uid, updatedAt } = item;
  useEffect(() => {
    let isCancelled = false;
    const address = readFileBytes(item).then(async (file) => {
      if (!file || !isPdf) return file && pictureAddress(file);
      return (await hasPdfHeader(file))
        ? URL.createObjectURL(new Blob([file], { type: 'application/pdf' }))
        : null;
    });
    void address.then((created) => {
      if (!isCancelled) setSrc(created);
    });
    return () => {
      isCancelled = true;
      void address.then((created) => created && URL.revokeObjectURL(created));
    };
    // Reloading the list creates new objects for unchanged files.
    // oxlint-disable-next-line react/exhaustive-deps
  }, [uid, updatedAt, isPdf, attempt]);
  const retry = () => {
    setSrc(undefined);
    setAttempt(attempt + 1);
  };
  return { src, retry };
}

interface StoredFileProps {
  item: FileLibraryItem;
  isPdf?: boolean;
  loadingText: string;
  errorText: string;
  icon?: KbIconName;
  children: (src: string, onError: () => void) => ReactNode;
}
/** A file that the browser renders itself. */
function StoredFile({ item, isPdf = false, loadingText, errorText, icon, children }: StoredFileProps) {
  const { src, retry } = useFileAddress(item, isPdf);
  const [failedSrc, setFailedSrc] = useState<string | null>(null);
  if (src === undefined) return <Loading text={loadingText} />;
  return src && src !== failedSrc ? (
    children(src, () => setFailedSrc(src))
  ) : (
    <Unavailable text={errorText} icon={icon ?? 'file'} onRetry={retry} />
  );
}
