import type { ReactNode } from 'react';

export interface KbHeadingEntry {
  id: string;
  text: string;
  level: number;
}
export interface KbMarkdownProps {
  markdown: string;
  density?: 'article' | 'chat';
  onParsed?: (headings: readonly KbHeadingEntry[]) => void;
  onLinkPress?: (url: string, isAsset: boolean) => void;
  onPagePress?: (path: string) => void;
  renderAssetImage?: (path: string, alt: string) => ReactNode;
}
export interface KbAssetImageProps {
  path: string;
  alt: string;
  /** Tried first; if it fails, the stored file is fetched. */
  remoteSrc?: string | null;
  maxHeight?: number;
  allowUpscale?: boolean;
  previewable?: boolean;
}
