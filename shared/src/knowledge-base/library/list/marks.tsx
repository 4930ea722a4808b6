/*
 * Small visual marks for a file: its type icon, its source and its status. They hold no state and
 * derive their look from the item or source through lookups shared with the rest of the library.
 */
import type { CSSProperties } from 'react';
import type { FileLibraryItem } from '@/conversation/library/types';
import { KbBadge, KbIcon, kbToneVisual, useKbPalette } from '../../kit';
import { sourceLabel } from '../../kit/file-formats';
import { iconSpecOf, SOURCE_ICONS, statusPillOf } from '../file-display';
import styles from './marks.module.css';

export function FileTypeIcon({ item, size = 32 }: { item: FileLibraryItem; size?: number }) {
  const palette = useKbPalette();
  const { icon, tone } = iconSpecOf(item);
  const { fg, bg } = kbToneVisual(palette, tone);
  // Corner and glyph scale with the box: size 32 gives a radius of 8 and a glyph of 17 (16.96
  // rounded), size 40 gives 10 and 21.
  const style: CSSProperties = {
    width: size,
    height: size,
    borderRadius: Math.round(size / 4),
    background: bg,
    color: tone === 'brand' ? palette.brand : fg,
  };
  return (
    <span className={styles.type} style={style}>
      <KbIcon name={icon} size={Math.round(size * 0.53)} />
    </span>
  );
}

/**
 * A source without an entry in `SOURCE_ICONS` gets the plain file icon.
 */
export const FileSourceBadge = ({ source, compact }: { source: string; compact?: boolean }) => (
  <span className={styles.source} data-source={source} data-compact={compact || undefined}>
    <span className="sw-one-line">{sourceLabel(source)}</span>
    <KbIcon name={SOURCE_ICONS[source] ?? 'file'} size={compact ? 11 : 12} />
  </span>
);

export function FileStatusPill({ item }: { item: FileLibraryItem }) {
  const status = statusPillOf(item);
  // Without a status nothing is drawn.
  return status && <KbBadge {...status} dot />;
}
