/** ASCII and full-width commas. */
const TAG_SPLIT_REGEX = /[,，]/;

/** Splits a text into unique tags, in their original order. */
export const parseCommaTags = (text: string): string[] => [
  ...new Set(
    text
      .split(TAG_SPLIT_REGEX)
      .map((tag) => tag.trim())
      .filter(Boolean),
  ),
];

export const serializeCommaTags = (tags: readonly string[]): string => tags.join(',');
