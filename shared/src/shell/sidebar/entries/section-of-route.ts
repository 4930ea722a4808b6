import { NAVIGATION_ROUTES as ROUTES } from '@/routing/paths';
import { firstPathSegment } from '@/routing/web-path';
import type { SectionId } from './main-entries';

const SECTIONS: Readonly<Record<string, SectionId | ''>> = {
  inbox: '',
  chat: 'chat',
  file: 'knowledgeBase',
  email: 'email',
  customer: 'customer',
  team: 'team',
  outreach: 'outreach',
  'knowledge-base': 'knowledgeBase',
  agent: 'agent',
  bgcheck: 'bgcheck',
};

/** The area that an address belongs to: empty for none, nothing where the last one stays. */
export const sectionOfRoute = (path: string): SectionId | '' | undefined =>
  path.startsWith(ROUTES.KNOWLEDGE_BASE_FILES) ? 'file' : SECTIONS[firstPathSegment(path)];

/** These areas are of little use without their navigation beside them. */
export const docksSidebar = (path: string): boolean =>
  ['file', 'customer', 'knowledge-base'].includes(firstPathSegment(path));
