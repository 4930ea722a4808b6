/** A window in front of another: what it becomes when it no longer fills the screen. */
export const RestoreIcon = () => (
  <svg width="13" height="13" viewBox="0 0 13 13" fill="none" stroke="currentColor" aria-hidden>
    <rect x="1" y="3.500" width="8.500" height="8.500" rx="1.500" />
    <path d="M4 3.500V2.500A1.500 1.500 0 0 1 5.500 1h5A1.500 1.500 0 0 1 12 2.500v5A1.500 1.500 0 0 1 10.500 9h-1" />
  </svg>
);
