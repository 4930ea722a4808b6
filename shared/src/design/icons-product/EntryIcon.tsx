import { ENTRY_GLYPHS, type EntryName } from './entry-glyphs';

export interface EntryIconProps {
  name: EntryName;
  /** Marks the current area: filled instead of outlined. */
  selected?: boolean;
  /** 22 in the sidebar, 28 in the phone's tab bar. */
  size?: number;
  color?: string;
}

/** The icon of a main navigation entry; inherits the text colour. */
export function EntryIcon({ name, selected = false, size = 22, color = 'currentColor' }: EntryIconProps) {
  const glyph: { body: string; detail?: string; beside?: string } = ENTRY_GLYPHS[name];
  return (
    <svg
      width={size}
      height={size}
      viewBox="0 0 24 24"
      fill="none"
      stroke={color}
      strokeWidth="1.700"
      strokeLinecap="round"
      strokeLinejoin="round"
      aria-hidden
    >
      <path d={glyph.body} fill={selected ? color : undefined} />
      <path d={glyph.detail} stroke={selected ? '#fff' : undefined} />
      <path d={glyph.beside} strokeWidth={selected ? 2.2 : undefined} />
    </svg>
  );
}
