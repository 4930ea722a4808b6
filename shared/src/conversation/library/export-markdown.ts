import { ApiFailure, sendChange } from '@/core/http';
import { getGlobalAuthTokenStorage } from '@/core/session/global-token-store';
import { FILE_TIMEOUT_MS } from '@/core/timeouts';
import { saveFileCrossPlatform } from '@/platform/files';
import { EXTENSION_MIME_MAP } from '@/platform/mime';
import { toSafeFileName } from './safe-file-name';

export type ExportFormat = 'pdf' | 'docx';
/** The formats' names in notices. */
export const FORMAT_NAMES: Record<ExportFormat, string> = { pdf: 'PDF', docx: 'Word' };

interface ConvertedFile {
  contentBase64?: string;
  filename?: string;
  mimeType?: string;
}

/** Names fonts with Chinese characters; the Word converter's default fonts have none. */
const FRONT_MATTER = String.raw`---
mainfont: Noto Serif
sansfont: Noto Sans
monofont: Noto Sans Mono
CJKmainfont: Noto Serif CJK SC
CJKsansfont: Noto Sans CJK SC
CJKmonofont: WenQuanYi Zen Hei Mono
header-includes:
  - \usepackage{fontspec}
  - \usepackage{xeCJK}
  - \setCJKmainfont{Noto Serif CJK SC}
  - \setCJKsansfont{Noto Sans CJK SC}
  - \setCJKmonofont{WenQuanYi Zen Hei Mono}
---
`;
/** Adds the font settings. Despite the name only used for Word: the PDF conversion sets its fonts itself. */
const buildPdfReadyMarkdown = (markdown: string): string =>
  !markdown || (markdown.startsWith('---\n') && markdown.slice(4).includes('\n---\n'))
    ? markdown
    : FRONT_MATTER + markdown;

/**
 * Converts a text into a document at the service and saves it. Returns false if the user cancelled; throws on
 * errors.
 */
export async function exportMarkdownDocument(
  markdown: string,
  name: string,
  format: ExportFormat,
): Promise<boolean> {
  // Guests who read a shared chat can export its reports too.
  const isPublic = !(await getGlobalAuthTokenStorage().getAccessToken());
  const { toPortableMarkdown } = await import('@/design/markdown/portable-markdown');
  const text = await toPortableMarkdown(markdown);
  const document = {
    markdown: format === 'docx' ? buildPdfReadyMarkdown(text) : text,
    filename: toSafeFileName(name, '').replace(/\.(?:md|markdown)$/i, '') || 'document',
    pdf_engine: 'xelatex',
  };
  const response = await sendChange<{ data?: ConvertedFile }>(
    'POST',
    `/files/md-to-${format}`,
    document,
    'bestEffort',
    { isPublic, timeoutMs: FILE_TIMEOUT_MS },
  );
  if (response.error !== undefined) throw new ApiFailure(response);
  const { contentBase64: base64, filename, mimeType } = response.data?.data ?? {};
  if (!base64) throw new Error('export payload incomplete');
  const saved = await saveFileCrossPlatform({
    base64,
    filename: toSafeFileName(filename, `document.${format}`),
    mimeType: mimeType || EXTENSION_MIME_MAP[format],
  });
  if (saved === false) throw new Error('the document was not saved');
  return saved !== null;
}
