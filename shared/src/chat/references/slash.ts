/** Opens the library from an empty box: the key "/", which gives "、" or "／" while Chinese is typed. */
export const isSlash = (text: string): boolean => ['/', '、', '／'].includes(text);
