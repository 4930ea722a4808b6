/** The cells of a table's lines, separated by tabs. */
export const rowsOf = (table: string): string[][] =>
  Array.from(table.trim().split('\n'), (line) => line.split('\t'));

/** Puts values into a text: "{name}" stands for `name`. */
export const fill = (text: string, values: Readonly<Record<string, string | number>>): string =>
  text.replaceAll(/\{(\w+)\}/g, (_, name: string) => {
    const value = values[name];
    // Otherwise the text would have a gap that nobody notices.
    if (value === undefined) throw new Error(`No value for {${name}}`);
    return String(value);
  });
