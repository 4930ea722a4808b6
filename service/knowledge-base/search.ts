import { pageOf, type Call } from '../core';
import { fileText, filesOf, headingOf, ownerOf } from './files';

const SCOPES: Record<string, string> = { pages: '/wiki/', deliverables: '/deliverables/', assets: '/src/' };
const KINDS: Record<string, string> = { wiki: 'page', deliverables: 'deliverable', src: 'asset' };

/** The longest part of the question that the text contains: "最小起订量是多少" finds "最小起订量". */
function longestMatch(question: string, text: string): string {
  for (let length = question.length; length > 1; length -= 1)
    for (let start = 0; start + length <= question.length; start += 1) {
      const part = question.slice(start, start + length);
      if (part.trim() === part && text.includes(part)) return part;
    }
  return text.includes(question) ? question : '';
}

/** The text around the match, which is set in bold. */
function snippetOf(text: string, match: string): string {
  const start = text.toLowerCase().indexOf(match);
  if (start < 0) return text.slice(0, 80);
  const end = start + match.length;
  return `${text.slice(Math.max(0, start - 30), start)}**${text.slice(start, end)}**${text.slice(end, end + 60)}`;
}

/** Finds pages, documents and pictures; those with the words in their title first. */
export function search(call: Call) {
  const question = (call.query.get('q') ?? '').trim().toLowerCase().slice(0, 60);
  const below = SCOPES[call.query.get('scope') ?? ''] ?? '/';
  const files = filesOf(call.world, ownerOf(call))
    .filter(({ path, kind }) => path.startsWith(below) && (!path.startsWith('/src/') || kind === 'image'))
    .map((file) => ({
      path: file.path,
      title: headingOf(file),
      // Without the title, and without the marks for bold text and tables.
      text: fileText(file)
        .replace(/^# .*\n+/, '')
        .replaceAll(/\*\*|\||:?-{3,}:?/g, ''),
    }));
  const allTexts = files.flatMap(({ title, text }) => [title, text]).join('\n');
  const match = longestMatch(question, allTexts.toLowerCase());
  const isIn = (text: string) => text.toLowerCase().includes(match);
  const hits = files
    .filter(({ title, text }) => match && (isIn(title) || isIn(text)))
    .toSorted((a, b) => Number(isIn(b.title)) - Number(isIn(a.title)))
    .map(({ path, title, text }) => ({
      path,
      title,
      snippet: snippetOf(text, match),
      kind: KINDS[path.split('/')[1] ?? ''] ?? null,
    }));
  const { items, total } = pageOf(call, hits, 30);
  return { data: { items, total } };
}
