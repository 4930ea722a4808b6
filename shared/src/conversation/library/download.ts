import { apiCall, readBody, type Query } from '@/core/http';
import { withQuery } from '@/core/http/query';
import { saveFileFromArrayBuffer, type Saved } from '@/platform/files';
import { UNKNOWN_MIME_TYPE } from '@/platform/mime';
import { Platform } from '@/platform/platform';
import { exportMarkdownDocument, type ExportFormat } from './export-markdown';
import { fetchFileBlob, requestFile } from './file-bytes';
import { toSafeFileName } from './safe-file-name';
import type { FileLibraryItem } from './types';

const fileIdOf = ({ file }: FileLibraryItem): number | null =>
  typeof file?.fileId === 'number' ? file.fileId : null;
const canDownload = ({ capabilities }: FileLibraryItem): boolean => capabilities?.download !== false;

async function downloadPage(query: Query): Promise<Blob | null> {
  const { data: text, error } = readBody(
    await apiCall<{ data?: { markdown?: string; content?: string } }>('/kb/read', {}, query),
    ({ data }) => data?.markdown || data?.content,
  );
  return error === undefined && text ? new Blob([text], { type: 'text/markdown;charset=utf-8' }) : null;
}
const downloadAsset = async (query: Query, item: FileLibraryItem): Promise<Blob | null> =>
  (await requestFile(withQuery('/kb/asset', query), item))?.content ?? null;

/** Reads the content of an uploaded file, or of a page or file of the knowledge base. */
async function fetchContent(item: FileLibraryItem, ownerUserId?: string): Promise<Blob | null> {
  const { source, kb } = item;
  const fileId = fileIdOf(item);
  if (source !== 'kb') return fileId === null ? null : fetchFileBlob(fileId, item);
  if (!kb?.path) return null;
  const query = { path: kb.path, ownerUserId };
  return kb.kind === 'page' ? downloadPage(query) : downloadAsset(query, item);
}

/**
 * Downloads a file and saves it for the user. Returns false if that failed.
 * @param ownerUserId the member whose library an administrator views; their profile has pages with the same paths
 */
export async function downloadLibraryFile(item: FileLibraryItem, ownerUserId?: string): Promise<Saved> {
  if (!canDownload(item)) return false;
  const { source, kb, mime } = item;
  const isPage = source === 'kb' && kb?.kind === 'page';
  const blob = await fetchContent(item, ownerUserId);
  if (!blob) return false;
  const name = toSafeFileName(item.name, 'download');
  return saveFileFromArrayBuffer({
    filename: isPage && !/\.[a-z\d]{1,8}$/i.test(name) ? `${name}.md` : name,
    mimeType: (isPage ? 'text/markdown' : mime) || blob.type || UNKNOWN_MIME_TYPE,
    arrayBuffer: await blob.arrayBuffer(),
  });
}

/**
 * Reads the file name from a "Content-Disposition" header. The encoded form has priority, even if it cannot
 * be decoded.
 */
export function readFileName(disposition: string | null): string {
  const header = disposition ?? '';
  const [, encoded] = /filename\*\s*=\s*UTF-8''([^;]*)/i.exec(header) ?? [];
  if (encoded === undefined) {
    const [, quoted, plain] = /filename\s*=\s*(?:"([^"]*)"|([^";]+))/i.exec(header) ?? [];
    return (quoted || plain || '').trim();
  }
  try {
    return decodeURIComponent(encoded.trim());
  } catch {
    return '';
  }
}

/** Downloads several files as one archive. */
export async function downloadLibraryBatch(
  files: readonly FileLibraryItem[],
  ownerUserId?: string,
): Promise<Saved> {
  const items = files.filter(canDownload).flatMap((item): object[] => {
    if (item.source === 'kb') return item.kb?.path ? [{ source: 'kb', kbPath: item.kb.path }] : [];
    const fileId = fileIdOf(item);
    return fileId === null ? [] : [{ source: item.source, fileId }];
  });
  if (!items.length) return false;
  const archive = await requestFile(
    '/files/batch-download',
    { name: 'files', mime: 'application/zip' },
    {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ items, ...(ownerUserId ? { ownerUserId } : {}) }),
    },
  );
  if (!archive) return false;
  return saveFileFromArrayBuffer({
    filename: toSafeFileName(
      readFileName(archive.headers.get('Content-Disposition')),
      `files-${Date.now()}.zip`,
    ),
    mimeType: 'application/zip',
    arrayBuffer: await archive.content.arrayBuffer(),
  });
}

/** Exports a report as a document. Throws if reading or converting it fails. */
export async function exportReportFile(
  item: FileLibraryItem,
  format: ExportFormat,
): Promise<'ok' | 'cancelled' | 'empty' | 'unsupported'> {
  const fileId = fileIdOf(item);
  if (fileId === null) return 'empty';
  if (Platform.OS !== 'web') return 'unsupported';
  const blob = await fetchFileBlob(fileId, item);
  if (!blob) throw new Error('the report could not be read');
  const text = await blob.text();
  if (!text.trim()) return 'empty';
  return (await exportMarkdownDocument(text, item.name, format)) ? 'ok' : 'cancelled';
}
