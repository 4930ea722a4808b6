import { withSlash } from '@/routing/web-path';
import { isAssetRef, isDeliverableRef, isWikiRef, safeUrl } from './references';

export type KbInlinePart =
  | { kind: 'text' | 'strong' | 'code' | 'muted'; value: string }
  | { kind: 'link'; value: string; url: string; asset: boolean }
  | { kind: 'page'; value: string; path: string };

interface Token {
  start: number;
  end: number;
  part: KbInlinePart;
}
/** Finds the first token of its kind at or after an index. */
type Finder = (text: string, from: number) => Token | null;

const delimited =
  (kind: 'strong' | 'code', pattern: RegExp): Finder =>
  (text, from) => {
    // Without the previous part, whose end would count too: "**500****交期**".
    const match = pattern.exec(text.slice(from));
    if (!match) return null;
    const start = from + match.index;
    return { start, end: start + match[0].length, part: { kind, value: match[1] ?? '' } };
  };

function imagePart(label: string, address: string): KbInlinePart {
  const name = label || address;
  if (isAssetRef(address))
    return { kind: 'link', value: `［图片］${name}`, url: withSlash(address), asset: true };
  if (safeUrl(address)) return { kind: 'link', value: `［图］${name}`, url: address, asset: false };
  return { kind: 'muted', value: `［图片］${label}` };
}
function linkPart(value: string, address: string): KbInlinePart {
  if (isAssetRef(address)) return { kind: 'link', value, url: withSlash(address), asset: true };
  if (isWikiRef(address) || isDeliverableRef(address))
    return { kind: 'page', value, path: withSlash(address) };
  return safeUrl(address) ? { kind: 'link', value, url: address, asset: false } : { kind: 'text', value };
}

/** Finds "[label](address)" and "![alt](address)". An image within a line is shown as a link with its name. */
const bracketLinkAt: Finder = (text, from) => {
  let open = text.indexOf('[', from);
  while (open >= 0) {
    const close = text.indexOf(']', open + 1);
    if (close < 0) return null;
    const isImage = text[open - 1] === '!';
    const label = text.slice(open + 1, close);
    if (text[close + 1] !== '(') open = text.indexOf('[', close + 1);
    else if (!label && !isImage) open = text.indexOf('[', open + 1);
    else {
      const end = text.indexOf(')', close + 2);
      if (end < 0) return null;
      const address = text.slice(close + 2, end);
      return isImage
        ? { start: open - 1, end: end + 1, part: imagePart(label, address) }
        : { start: open, end: end + 1, part: linkPart(label, address) };
    }
  }
  return null;
};

const FINDERS: readonly Finder[] = [
  // The asterisks in "138****5678" are plain text.
  delimited('strong', /(?<!\d\*+)\*\*([^*]+)\*\*/),
  delimited('code', /`([^`]+)`/),
  bracketLinkAt,
];

/** Splits one line into parts. Parts do not nest. */
export function parseInline(text: string | null | undefined): KbInlinePart[] {
  const line = text ?? '';
  const parts: KbInlinePart[] = [];
  let position = 0;
  const pushText = (end: number) => {
    if (end > position) parts.push({ kind: 'text', value: line.slice(position, end) });
  };
  // A kind is searched again only after its last token has been passed, which keeps long lines fast.
  const next = FINDERS.map((find) => find(line, 0));
  for (;;) {
    const first = next
      .filter((token) => token !== null)
      .reduce<Token | null>((best, token) => (best && best.start < token.start ? best : token), null);
    if (!first) break;
    pushText(first.start);
    parts.push(first.part);
    position = first.end;
    for (const [kind, find] of FINDERS.entries()) {
      const token = next[kind];
      if (token && token.start < position) next[kind] = find(line, position);
    }
  }
  pushText(line.length);
  return parts;
}
