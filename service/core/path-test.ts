/** Reads "/chats/:id" or "/object/:path*" into a test that yields the named parts. */
export function pathTest(pattern: string): (path: string) => Record<string, string> | null {
  const source = pattern
    .replace(/[.+?^${}()|[\]\\]/g, String.raw`\$&`)
    .replace(/\/:(\w+)\*/g, '/(?<$1>.*)')
    .replace(/\/:(\w+)/g, '/(?<$1>[^/]+)')
    .replace(/\/\*$/, '(?:/.*)?');
  const test = new RegExp(`^${source}/?$`);
  return (path) => {
    const found = test.exec(path);
    if (!found) return null;
    return Object.fromEntries(
      Object.entries(found.groups ?? {}).map(([name, value]) => [name, decode(value)]),
    );
  };
}

function decode(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}
