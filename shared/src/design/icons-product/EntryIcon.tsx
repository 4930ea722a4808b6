import { ENTRY_GLYPHS, type EntryName } from './entry-glyphs';

export interface EntryIconProps {
  name: EntryName;
  /** The area the user is in: filled instead of outlined. */
  selected?: boolean;
  /** 22 in the sidebar, 28 in the phone's tab bar. */
  size?: number;
  color?: string;
}

/** The sign of one of the client's areas, in the colour of the text around it. */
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
