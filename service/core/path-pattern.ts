/** Compiles "/chats/:id" or "/object/:path*" into a function that returns the named parts of a matching path. */
export function compilePath(pattern: string): (path: string) => Record<string, string> | null {
  const source = pattern
    .replace(/[.+?^${}()|[\]\\]/g, String.raw`\$&`)
    .replace(/\/:(\w+)\*/g, '/(?<$1>.*)')
    .replace(/\/:(\w+)/g, '/(?<$1>[^/]+)')
    .replace(/\/\*$/, '(?:/.*)?');
  const test = new RegExp(`^${source}/?$`);
  return (path) => {
    const match = test.exec(path);
    if (!match) return null;
    return Object.fromEntries(
      Object.entries(match.groups ?? {}).map(([name, value]) => [name, decode(value)]),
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
