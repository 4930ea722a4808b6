import { StreamMarkdownWrapper } from '@/design/markdown';
import type { KbMarkdownProps } from './props';

/** A page's text. */
export const KbMarkdown = ({ markdown }: KbMarkdownProps) => (
  <StreamMarkdownWrapper content={markdown} isVerySmallScreen={false} />
);
