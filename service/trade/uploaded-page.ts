import type { World } from '../core';
import { contentOf } from '../files/seed';
import { readUpload } from '../knowledge-base/build/read-upload';
import type { Page } from './company-facts';

/** The text of an uploaded file as a page; empty when the file was deleted. */
export function uploadedPage(world: World, key: string, name: string, mime = ''): Page[] {
  const content = contentOf(world, { key, source: 'attachment' });
  return content ? [{ path: '', text: `# ${name}\n\n${readUpload(name, mime, content)}` }] : [];
}
