import { routeOf, type SectionId } from '@/routing/router';

/** The area of an address: empty for none, undefined if the current area stays active. */
export const sectionOfRoute = (path: string): SectionId | '' | undefined => routeOf(path)?.section;

/** Areas whose navigation is in the docked sidebar. */
export const docksSidebar = (path: string): boolean =>
  ['file', 'customer', 'knowledgeBase'].includes(sectionOfRoute(path) ?? '');
