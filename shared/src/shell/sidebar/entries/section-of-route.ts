import { routeOf, type SectionId } from '@/routing/router';

/** The area of an address: empty for none, undefined if the current area stays active. */
export const sectionOfRoute = (path: string): SectionId | '' | undefined => routeOf(path)?.section;

/** Whether opening the address docks the sidebar, as the area needs its panel there. */
export const docksSidebar = (path: string): boolean =>
  ['file', 'customer', 'knowledgeBase'].includes(sectionOfRoute(path) ?? '');
