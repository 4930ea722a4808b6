import { firstOr404, HttpError, type Call, type World } from '../core';
import { mayManage } from '../account/seed';
import { decodeText } from '../files/decode-text';
import type { KbFile } from './records';
import { kbFiles } from './seed';
import { headingIn } from './write-changes';

/** The three business documents. */
export const DOCUMENTS = ['company_profile', 'ideal_customer_profile', 'outreach_strategy'] as const;
export const documentPath = (kind: (typeof DOCUMENTS)[number]): string =>
  `/deliverables/${kind.replaceAll('_', '-')}.md`;

const contentOf = (file: KbFile) => file.versions.at(-1)?.content ?? null;

/** The current files of a knowledge base, without deleted ones. */
export const filesOf = (world: World, owner: string): KbFile[] =>
  world.ownedBy(kbFiles, owner).filter((file) => contentOf(file) !== null);

/** The owner of the requested knowledge base: the caller, or a user whom the caller may manage. */
export function ownerOf(call: Call): string {
  const owner = call.text('ownerUserId') || call.query.get('ownerUserId') || call.me;
  if (!mayManage(call.world, call.me, owner)) throw new HttpError(403, '无权查看该用户的文件');
  return owner;
}

export const fileAt = (world: World, owner: string, path: unknown): KbFile =>
  firstOr404(filesOf(world, owner), (file) => file.path === path, '文件不存在');

/** The text of a file; '' when it is not a text. */
export function fileText(file: KbFile): string {
  const content = contentOf(file) ?? '';
  if (typeof content === 'string') return content;
  return file.mime.startsWith('text/') ? decodeText(content) : '';
}

/** The heading of a page. */
export const headingOf = (file: KbFile): string => headingIn(fileText(file), file.path);

export function bytesOf(file: KbFile): Uint8Array {
  const content = contentOf(file) ?? '';
  return typeof content === 'string' ? new TextEncoder().encode(content) : content;
}

export const changedAt = (file: KbFile): string => file.versions.at(-1)?.created_at ?? '';
