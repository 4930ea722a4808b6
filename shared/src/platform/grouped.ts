/** "12,345", on every computer: a German or Brazilian one would write "12.345" beside prices that keep their comma. */
export const grouped = (figure: number): string => figure.toLocaleString('zh-CN');
