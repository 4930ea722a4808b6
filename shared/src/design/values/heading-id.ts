const MAX_SLUG_LENGTH = 60;

/** The id of a heading for links; not unique, as headings with the same text share it. */
export function slugifyHeading(text: string): string {
  const slug = text
    .trim()
    .toLowerCase()
    .replaceAll(/[^a-z0-9\u4e00-\u9fa5]+/g, '-')
    .replaceAll(/^-|-$/g, '');
  return `h-${slug.slice(0, MAX_SLUG_LENGTH) || 'section'}`;
}
