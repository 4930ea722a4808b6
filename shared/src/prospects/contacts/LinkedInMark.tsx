export const LinkedInMark = ({ size }: { size: number }) => (
  <svg width={size} height={size} viewBox="0 0 12 12" fill="currentColor" aria-hidden>
    <path d="M2 .6a1.2 1.2 0 1 1 0 2.4A1.2 1.2 0 0 1 2 .6ZM1 4h2v7.4H1V4Zm3.4 0h1.9v1c.4-.7 1.1-1.2 2.2-1.2 2 0 2.5 1.3 2.5 3v4.6H9V7.3c0-1-.1-1.7-1.1-1.7S6.4 6.3 6.4 7.2v4.2h-2V4Z" />
  </svg>
);
