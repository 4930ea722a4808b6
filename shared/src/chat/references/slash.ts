/** Opens the library from an empty box: the key "/", which gives "、" while Chinese is typed. */
export const isSlash = (text: string): boolean => text === '/' || text === '、';
