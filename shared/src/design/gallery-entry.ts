import type { ReactNode } from 'react';

/**
 * A control's page in `npm run gallery`. Put it beside the control as `Name.gallery.tsx` with this record as its
 * default export; the gallery finds it by itself and draws every state in both palettes.
 */
export interface GalleryEntry {
  title: string;
  /** Each state by its name; a function is drawn as a component, so that it may keep state. */
  states: Record<string, ReactNode | (() => ReactNode)>;
  /** Wide things take the whole row, or half of it. */
  wide?: boolean | 'half';
}
