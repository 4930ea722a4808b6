/** The smallest window width of each size class. */
export const Breakpoint = { mobile: 0, tablet: 768, desktop: 1024, wide: 1280, ultrawide: 1536 } as const;
