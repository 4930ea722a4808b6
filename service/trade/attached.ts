import type { World } from '../core/world';
import { contentOf } from '../files/seed';
import { readUpload } from '../knowledge-base/build/read-upload';
import type { Page } from './figures';

/** An uploaded file as a paper; nothing when it is gone. */
export function paperIn(world: World, key: string, name: string, mime = ''): Page[] {
  const content = contentOf(world, { key, source: 'attachment' });
  return content ? [{ path: '', text: `# ${name}\n\n${readUpload(name, mime, content)}` }] : [];
}
