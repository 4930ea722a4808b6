import type { ApiResult } from '@/core/http';
import { downloadEmailAttachmentNew } from './api';
import { kindOf } from './attachment';
import type { EmailAttachment, EmailMessage } from './types';

/** A picture in the text of a mail that came with it: how the text names it, and its place among the attachments. */
interface EmbeddedPicture {
  source: string;
  attachment: number;
}

const EMBEDDED = /<img\b[^>]*?\ssrc\s*=\s*["']?(cid:[^"'\s>]+)/gi;

/**
 * Mail programs begin the name of a picture with that of its file: "cid:image001.png@01DB5F". Where they do not, only a
 * single one can be told.
 */
export function embeddedPictures(html: string, attachments: readonly EmailAttachment[]): EmbeddedPicture[] {
  const sources = [...new Set(Array.from(html.matchAll(EMBEDDED), ([, source = '']) => source))];
  const pictures = attachments.flatMap((one, attachment) =>
    kindOf(one) === 'picture' ? [{ attachment, file: one.filename?.toLowerCase() }] : [],
  );
  return sources.flatMap((source) => {
    const [file] = source.slice('cid:'.length).toLowerCase().split('@');
    const isOnly = sources.length === 1 && pictures.length === 1;
    const picture = pictures.find((one) => one.file === file) ?? (isOnly ? pictures[0] : undefined);
    return picture ? [{ source, attachment: picture.attachment }] : [];
  });
}

const asAddress = (data: ArrayBuffer, type: string): Promise<string> =>
  new Promise((resolve) => {
    const reader = new FileReader();
    reader.addEventListener('load', () => resolve(reader.result as string));
    reader.readAsDataURL(new Blob([data], { type }));
  });

/** What each source is to be shown from. One that cannot be had costs nothing but itself. */
export async function readEmbeddedPictures(
  mailId: EmailMessage['id'],
  pictures: readonly EmbeddedPicture[],
): Promise<ApiResult<ReadonlyMap<string, string>>> {
  const read = await Promise.all(
    pictures.map(async ({ source, attachment }) => {
      const { error, data: file } = await downloadEmailAttachmentNew(mailId, attachment);
      if (error !== undefined) return [];
      return [[source, await asAddress(file.data, file.contentType)] as const];
    }),
  );
  return { data: new Map(read.flat()), status: 200 };
}
