const MOST_SLUG = 60;

/** What a heading is called in links and by what refers to it. Two headings of one text share it. */
export function slugifyHeading(text: string): string {
  const slug = text
    .trim()
    .toLowerCase()
    .replaceAll(/[^a-z0-9\u4e00-\u9fa5]+/g, '-')
    .replaceAll(/^-|-$/g, '');
  return `h-${slug.slice(0, MOST_SLUG) || 'section'}`;
}
