/** The "/" key opens the library from an empty text box; Chinese input methods produce "、" or "／" for it. */
export const isSlash = (text: string): boolean => ['/', '、', '／'].includes(text);
