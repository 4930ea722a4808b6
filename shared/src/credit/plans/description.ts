export interface PlanDescriptionLine {
  type: 'subtitle' | 'description' | 'indentedSubtitle';
  text: string;
}
export interface PlanDescriptionSection {
  title: string;
  lines: PlanDescriptionLine[];
}

/** Longest first: each begins with the next. */
const MARKS = [
  ['>>>', 'indentedSubtitle'],
  ['>>', 'description'],
  ['>', 'subtitle'],
] as const;

export const parseDescriptionLines = (description: string | null | undefined): string[] =>
  (description ?? '')
    .split(/\r?\n/)
    .map((line) => line.trim())
    .filter(Boolean);

/** What a package offers: features, each with the lines that belong to it. */
export function parseDescriptionSections(lines: readonly string[]): PlanDescriptionSection[] {
  const sections: PlanDescriptionSection[] = [];
  for (const line of lines) {
    const [mark, type] = MARKS.find(([sign]) => line.startsWith(sign)) ?? [];
    if (!mark) {
      sections.push({ title: line, lines: [] });
      continue;
    }
    const text = line.slice(mark.length).trim();
    if (text) sections.at(-1)?.lines.push({ type, text });
  }
  return sections;
}

/** "企业档案 - 新" is 企业档案 with the label 新. */
export function parseSectionTitleTag(title: string): { label: string | null; displayTitle: string } {
  const at = title.lastIndexOf(' - ');
  const [displayTitle, label] = at > 0 ? [title.slice(0, at).trim(), title.slice(at + 3).trim()] : [];
  return displayTitle && label ? { label, displayTitle } : { label: null, displayTitle: title };
}
