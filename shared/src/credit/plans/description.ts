/**
 * Parses the description of a membership plan. A line is a feature; the lines after it that start with ">" are its
 * details:
 *
 *     企业档案 - 新
 *     >每份 5 个站点
 *     >>整理产品与案例
 */
interface PlanDescriptionLine {
  type: 'subtitle' | 'description' | 'indentedSubtitle';
  text: string;
}
interface PlanDescriptionSection {
  title: string;
  lines: PlanDescriptionLine[];
}

/** The longest must be tried first. */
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

/** Groups the lines into features with their details. */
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

/** Splits "企业档案 - 新" into the title 企业档案 and the label 新. */
export function parseSectionTitleTag(title: string): { label: string | null; displayTitle: string } {
  const separatorIndex = title.lastIndexOf(' - ');
  const [displayTitle, label] =
    separatorIndex > 0 ? [title.slice(0, separatorIndex).trim(), title.slice(separatorIndex + 3).trim()] : [];
  return displayTitle && label ? { label, displayTitle } : { label: null, displayTitle: title };
}
