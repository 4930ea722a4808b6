import { NAVIGATION_ROUTES as ROUTES } from '@/routing/paths';
import { routeOf, type SectionId } from '@/routing/router';

export interface MainEntry {
  id: SectionId;
  route: string;
}

/** The areas of the client, in the order of the list. Their names are the titles of the route table. */
export const MAIN_ENTRIES: readonly MainEntry[] = [
  { id: 'chat', route: ROUTES.CHAT },
  { id: 'customer', route: ROUTES.CUSTOMER },
  { id: 'bgcheck', route: ROUTES.BGCHECK },
  { id: 'agent', route: ROUTES.AGENT },
  { id: 'outreach', route: ROUTES.OUTREACH },
  { id: 'email', route: ROUTES.EMAIL },
  { id: 'knowledgeBase', route: ROUTES.KNOWLEDGE_BASE },
  { id: 'file', route: ROUTES.KNOWLEDGE_BASE_FILES },
  { id: 'team', route: ROUTES.TEAM },
];

export const titleOfEntry = ({ route }: MainEntry): string => routeOf(route)?.title ?? '';
