import type { KbSearchHit } from '@/knowledge-base/api/records';
import { pageOf, type Call } from '../core';
import { filesOf, headingOf, ownerOf, fileText } from './files';
import { titleOf } from './write-changes';

const SCOPES: Record<string, string> = {
  pages: '/wiki/',
  wiki: '/wiki/',
  deliverables: '/deliverables/',
  assets: '/src/',
};
const KINDS = { wiki: 'page', deliverables: 'deliverable', src: 'asset' } as Record<string, string>;

/** The longest substring of the question that occurs in the text: "最小起订量是多少" finds "最小起订量". */
function longestMatch(question: string, text: string): string {
  for (let length = question.length; length > 1; length -= 1)
    for (let start = 0; start + length <= question.length; start += 1) {
      const piece = question.slice(start, start + length);
      if (piece.trim() === piece && text.includes(piece)) return piece;
    }
  return text.includes(question) ? question : '';
}

/** Removes existing markup that would conflict with the highlighting. */
const withoutMarkup = (part: string): string => part.replaceAll('**', '');

function snippetOf(text: string, piece: string): string {
  const at = text.toLowerCase().indexOf(piece);
  if (at < 0) return withoutMarkup(text.slice(0, 80));
  const [from, to] = [Math.max(0, at - 30), at + piece.length];
  return `${withoutMarkup(text.slice(from, at))}**${text.slice(at, to)}**${withoutMarkup(text.slice(to, to + 60))}`;
}

/** Results, best first. */
export function search(call: Call) {
  const question = (call.query.get('q') ?? '').trim().toLowerCase().slice(0, 60);
  const below = SCOPES[call.query.get('scope') ?? ''] ?? '/';
  const hits = filesOf(call.world, ownerOf(call))
    .filter(({ path, kind }) => path.startsWith(below) && (!path.startsWith('/src/') || kind === 'image'))
    .map((file) => {
      const title = file.kind === 'image' ? titleOf(file.path) : headingOf(file);
      const [inTitle, inText] = [title, fileText(file)].map((text) =>
        longestMatch(question, text.toLowerCase()),
      );
      const weight = Math.max((inTitle?.length ?? 0) * 1.5, inText?.length ?? 0);
      // Removes separator lines of tables.
      const words = fileText(file)
        .replace(/^# .*\n+/, '')
        .replaceAll(/^[| :-]*---[| :-]*\n/gm, '');
      const snippet = snippetOf(words, inText || inTitle || '');
      return {
        weight,
        hit: { path: file.path, title, snippet, kind: KINDS[file.path.split('/')[1] ?? ''] ?? null },
      };
    })
    .filter(({ weight }) => weight > 0)
    .toSorted((a, b) => b.weight - a.weight);
  const best = hits[0]?.weight ?? 0;
  const good: KbSearchHit[] = hits.filter(({ weight }) => weight >= best / 2).map(({ hit }) => hit);
  const { items, total } = pageOf(call, question ? good : [], 30);
  return { data: { items, total } };
}
