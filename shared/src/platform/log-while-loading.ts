/**
 * Writes a plain line to the log as soon as the running script has ended. A line written while a module loads makes the
 * engine read that module's whole file again, to tell where the line comes from: at start, half of the client.
 */
export function logWhileLoading(line: string): void {
  setTimeout(console.info, 0, line);
}
