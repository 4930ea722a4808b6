import type { ApiResult } from '@/core/http';
import { decodeEntities } from '@/design/mail-html/sanitize';
import { mimeTypeOfName } from '@/platform/mime';
import { downloadEmailAttachmentNew } from './api';
import { kindOf } from './attachment';
import type { EmailAttachment, EmailMessage } from './types';

/**
 * A picture in the mail's text that is attached to the mail: its source in the text and the index of the attachment.
 */
interface EmbeddedPicture {
  source: string;
  attachment: number;
}

const lower = (text: string): string => text.toLowerCase();
const PICTURE = /<img\b[^>]*>/gi;
const valueOf = (tag: string, attribute: string): string =>
  new RegExp(`\\s${attribute}\\s*=\\s*(?:"([^"]*)"|'([^']*)'|([^\\s>]+))`, 'i')
    .exec(tag)
    ?.slice(1)
    .find(Boolean) ?? '';

/**
 * Finds the attachment of each embedded picture. Outlook starts the content id with the file name
 * ("cid:image001.png@01DB5F"), Tencent uses the file name as id, and Gmail and iPhones put it into the alternative
 * text. The remaining pictures are matched by order if their number is equal.
 */
export function findEmbeddedPictures(
  html: string,
  attachments: readonly EmailAttachment[],
): EmbeddedPicture[] {
  const namesBySource = new Map<string, string[]>();
  for (const [tag] of html.matchAll(PICTURE)) {
    const source = valueOf(tag, 'src');
    const name = source.slice('cid:'.length);
    if (/^cid:/i.test(source) && !namesBySource.has(source))
      namesBySource.set(
        source,
        [name, name.split('@')[0] ?? '', decodeEntities(valueOf(tag, 'alt'))].map(lower),
      );
  }
  const unmatched = attachments.flatMap((one, attachment) => {
    const file = lower(one.filename ?? '');
    return kindOf(one) === 'picture' || mimeTypeOfName(file)?.startsWith('image/')
      ? [{ attachment, file }]
      : [];
  });
  const matches = new Map<string, number>();
  for (const [source, names] of namesBySource) {
    const index = unmatched.findIndex(({ file }) => file && names.includes(file));
    const [picture] = index < 0 ? [] : unmatched.splice(index, 1);
    if (picture) matches.set(source, picture.attachment);
  }
  const remainingSources = [...namesBySource.keys()].filter((source) => !matches.has(source));
  if (remainingSources.length === unmatched.length)
    for (const [index, source] of remainingSources.entries())
      matches.set(source, unmatched[index]?.attachment ?? 0);
  return Array.from(matches, ([source, attachment]) => ({ source, attachment }));
}

const toDataUrl = (data: ArrayBuffer, type: string): Promise<string> =>
  new Promise((resolve) => {
    const reader = new FileReader();
    reader.addEventListener('load', () => resolve(reader.result as string));
    reader.readAsDataURL(new Blob([data], { type }));
  });

/** The data address for each source. Pictures that fail to load are left out. */
export async function readEmbeddedPictures(
  mailId: EmailMessage['id'],
  pictures: readonly EmbeddedPicture[],
): Promise<ApiResult<ReadonlyMap<string, string>>> {
  const dataUrls = await Promise.all(
    pictures.map(async ({ source, attachment }) => {
      const { error, data: file } = await downloadEmailAttachmentNew(mailId, attachment);
      if (error !== undefined) return [];
      return [[source, await toDataUrl(file.data, file.contentType)] as const];
    }),
  );
  return { data: new Map(dataUrls.flat()), status: 200 };
}
