import type { ReactNode } from 'react';

/**
 * The default export of a `Name.gallery.tsx` beside a control. `npm run gallery` finds these files and renders every
 * state in both themes.
 */
export interface GalleryEntry {
  title: string;
  /** States by name; a function is rendered as a component and may use hooks. */
  states: Record<string, ReactNode | (() => ReactNode)>;
  /** Uses the full row or half of it. */
  wide?: boolean | 'half';
}
