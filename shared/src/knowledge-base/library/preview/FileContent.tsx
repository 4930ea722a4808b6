import { useEffect, useState, type ReactNode } from 'react';
import { fetchFileBlob } from '@/conversation/library/file-bytes';
import type { FileLibraryItem } from '@/conversation/library/types';
import { apiCall, readBody } from '@/core/http';
import { useReading } from '@/core/reading';
import { Spinner } from '@/design/controls/loading';
import { getKnowledgeBasePage } from '../../api/client';
import { KbIcon, type KbIconName } from '../../kit';
import { KbMarkdown } from '../../markdown/KbMarkdown';
import { KbAssetImage } from '../../markdown/pictures/KbAssetImage';
import { CustomsReport } from '../slots';
import { readFileBytes } from '../thumbnails';
import { resolvePreviewKind } from './preview-kind';
import styles from './preview.module.css';

const Waiting = ({ text }: { text: string }) => (
  <p role="status">
    <Spinner />
    {text}
  </p>
);
const Missing = ({ text, icon = 'file' }: { text: string; icon?: KbIconName }) => (
  <p>
    <KbIcon name={icon} size={24} />
    {text}
  </p>
);

/** The file itself, as far as it can be shown here. */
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
        <StoredFile item={item} waiting="正在加载图片…" missing="图片暂时读取失败，可下载后查看" icon="image">
          {(src, onError) => <img src={src} alt={name} onError={onError} />}
        </StoredFile>
      );
    case 'kb-pdf':
    case 'file-pdf':
      return (
        // By its name alone it could be a page with a script in it.
        <StoredFile item={item} isPdf waiting="正在载入 PDF…" missing="PDF 暂时读取失败，可下载后查看">
          {(src) => (
            // In a sandbox the browser's reader of such documents does not start.
            // oxlint-disable-next-line react/iframe-missing-sandbox
            <iframe src={src} title={name} />
          )}
        </StoredFile>
      );
    default:
      return capabilities?.preview ? (
        <Missing text="该格式暂不支持内嵌预览，可下载后查看" />
      ) : (
        <Missing icon="alert" text="该格式不支持预览，可下载后查看" />
      );
  }
}

interface TextProps {
  reading: { data: string | undefined; failure: unknown };
  missing: string;
}
function Text({ reading: { data, failure }, missing }: TextProps) {
  if (data === undefined && !failure) return <Waiting text="正在读取正文…" />;
  return data ? (
    <div className={styles['text']}>
      <KbMarkdown markdown={data} density="chat" />
    </div>
  ) : (
    <Missing text={missing} />
  );
}

function PageText({ path, changedAt }: { path: string; changedAt: string | null | undefined }) {
  const reading = useReading(['knowledge base', 'preview', path, changedAt], async () => {
    const answer = await getKnowledgeBasePage(path);
    return answer.success ? { ...answer, data: answer.data.markdown || answer.data.content || '' } : answer;
  });
  return <Text reading={reading} missing="正文暂时读取失败，可在「知识目录」中打开" />;
}

/**
 * Text files of Chinese Windows are often written in GBK, what Excel calls "Unicode text" in UTF-16. In those of European
 * buyers letters with an accent stand alone among plain ones; Chinese characters are two bytes that follow each other.
 */
async function readText(file: Blob): Promise<string> {
  const content = await file.arrayBuffer();
  const [first, second] = new Uint8Array(content);
  if (first === 0xff && second === 0xfe) return new TextDecoder('utf-16le').decode(content);
  try {
    return new TextDecoder('utf-8', { fatal: true }).decode(content);
  } catch {
    const european = new TextDecoder('windows-1252').decode(content);
    const count = (signs: RegExp) => european.match(signs)?.length ?? 0;
    const accents = count(/(?<=^|\p{ASCII})\P{ASCII}(?=\p{ASCII}|$)/gu);
    return accents > count(/\P{ASCII}{2,}/gu) ? european : new TextDecoder('gb18030').decode(content);
  }
}

function FileText({ item }: { item: FileLibraryItem }) {
  const fileId = item.file?.fileId;
  const reading = useReading(['file text', fileId], async () => {
    const blob = typeof fileId === 'number' ? await fetchFileBlob(fileId, item) : null;
    return blob ? { data: await readText(blob), status: 200 } : { error: 'unreadable', status: 500 };
  });
  return <Text reading={reading} missing="正文暂时读取失败，可下载后查看" />;
}

function Customs({ id }: { id: number | string }) {
  const { data, failure } = useReading(['customs report', id], async () =>
    readBody(await apiCall<{ data?: object }>(`/tendata/${encodeURIComponent(id)}`), (body) => body.data),
  );
  if (failure) return <Missing text="Tendata 数据暂时读取失败，可下载后查看" />;
  return data ? (
    <div className={styles['report']}>
      <CustomsReport data={data} />
    </div>
  ) : (
    <Waiting text="正在读取 Tendata 数据…" />
  );
}

/** Another document under such a name would leave its frame black. */
const isPdfInside = async (file: Blob): Promise<boolean> =>
  (await file.slice(0, 1024).text()).includes('%PDF-');

/**
 * An address of the page's own for a file's bytes, for as long as the file is shown: undefined while they are on their
 * way, null when they could not be had.
 * @param isPdf they are taken for a PDF, whatever they came as
 */
function useFileObjectUrl(item: FileLibraryItem, isPdf: boolean): string | null | undefined {
  const [src, setSrc] = useState<string | null>();
  const { uid, updatedAt } = item;
  useEffect(() => {
    let isGone = false;
    let address: string | null = null;
    void readFileBytes(item).then(async (file) => {
      const isReadable = file && (!isPdf || (await isPdfInside(file)));
      if (isGone) return;
      address = isReadable
        ? URL.createObjectURL(isPdf ? new Blob([file], { type: 'application/pdf' }) : file)
        : null;
      setSrc(address);
    });
    return () => {
      isGone = true;
      if (address) URL.revokeObjectURL(address);
    };
    // A reading of the list brings new records of the same files.
    // oxlint-disable-next-line react/exhaustive-deps
  }, [uid, updatedAt, isPdf]);
  return src;
}

interface StoredFileProps {
  item: FileLibraryItem;
  isPdf?: boolean;
  waiting: string;
  missing: string;
  icon?: KbIconName;
  children: (src: string, onError: () => void) => ReactNode;
}
/** A file that the browser draws by itself. */
function StoredFile({ item, isPdf = false, waiting, missing, icon, children }: StoredFileProps) {
  const src = useFileObjectUrl(item, isPdf);
  const [failed, setFailed] = useState<string | null>(null);
  if (src === undefined) return <Waiting text={waiting} />;
  return src && src !== failed ? (
    children(src, () => setFailed(src))
  ) : (
    <Missing text={missing} icon={icon ?? 'file'} />
  );
}
