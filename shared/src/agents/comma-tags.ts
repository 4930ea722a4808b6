/** People type the comma of either keyboard. */
export const TAG_SPLIT_REGEX = /[,，]/;

/** The tags of a text, each once, in their first order. */
export const parseCommaTags = (text: string): string[] => [
  ...new Set(
    text
      .split(TAG_SPLIT_REGEX)
      .map((tag) => tag.trim())
      .filter(Boolean),
  ),
];

export const serializeCommaTags = (tags: readonly string[]): string => tags.join(',');
