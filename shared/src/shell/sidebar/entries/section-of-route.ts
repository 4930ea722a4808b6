import { routeOf, type SectionId } from '@/routing/router';

/** The area that an address belongs to: empty for none, nothing where the last one stays. */
export const sectionOfRoute = (path: string): SectionId | '' | undefined => routeOf(path)?.section;

/** These areas are of little use without their navigation beside them. */
export const docksSidebar = (path: string): boolean =>
  ['file', 'customer', 'knowledgeBase'].includes(sectionOfRoute(path) ?? '');
