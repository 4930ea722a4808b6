/**
 * Logs a line after the current script has finished. Logging while a module loads is slow, because the engine parses
 * the whole file again to determine the source position.
 */
export function logWhileLoading(line: string): void {
  setTimeout(console.info, 0, line);
}
