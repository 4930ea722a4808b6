const quote = (text: string): string => `"${text.trim().replaceAll('"', '#quot;')}"`;

/** Unquoted text that does not start with another bracket, which would be another shape. */
const TEXT = String.raw`(?![\s"[({/\\>]).*?[^"\s]`;
/**
 * Quoted text, the label of an arrow, or the text of a node, followed by an arrow, another node or the end of the line.
 */
const FLOW_TEXT = new RegExp(
  String.raw`"[^"\n]*"|\|[^|"\n]+\||(?<=[\w\u4E00-\u9FFF]\s*)(?:\[${TEXT}\]|\(${TEXT}\)|\{${TEXT}\})(?=\s*(?:$|[;&]|:::|<?--|<?==|-\.|~~~|[ox]--))`,
  'gm',
);

const quoteFlow = (source: string): string =>
  source
    .replaceAll(/(?<=^\s*subgraph\s+)[^[\n"]+$/gm, quote)
    .replaceAll(FLOW_TEXT, (match) =>
      match.startsWith('"') ? match : `${match[0]}${quote(match.slice(1, -1))}${match.at(-1)}`,
    );

/** Quotes slice names. If percentages do not add up to 100, adds a slice "其他", as a pie chart normalizes its values. */
function quotePie(source: string): string {
  let remaining = 100;
  let hasPercentages = false;
  const quotedSlices = source.replaceAll(
    /^(\s*)"?([^":\n]+?)"?\s*:\s*(\d[\d.]*)\s*(%?)\s*$/gm,
    (_, indent: string, name: string, size: string, percent: string) => {
      remaining -= Number(size);
      hasPercentages ||= percent !== '';
      return `${indent}${quote(name)} : ${size}`;
    },
  );
  if (!hasPercentages || Math.abs(remaining) < 1) return quotedSlices;
  return remaining > 0 ? `${quotedSlices.trimEnd()}\n  "其他" : ${remaining.toFixed(1)}` : source;
}

const quoteAxes = (source: string): string =>
  source
    .replaceAll(
      /^(\s*x-axis\b.*\[)([^"\n]+)(\]\s*)$/gm,
      (_, start: string, names: string, end: string) => start + names.split(',').map(quote).join(', ') + end,
    )
    .replaceAll(/^(\s*title\s+)([^"\n]+)$/gm, (_, start: string, title: string) => start + quote(title))
    .replaceAll(
      /^(\s*[xy]-axis\s+)([^"[\d\s][^"[\n]*?)(?=\s*(?:$|\[|[\d.-]+\s*-->))/gm,
      (_, start: string, name: string) => start + quote(name),
    );

/**
 * Adds quotes that mermaid requires around text with brackets, and in some charts around all non-English text:
 * "A[买家 (德国)]", "x-axis [1月, 2月]". Used only for diagrams that are invalid without them.
 */
export function quoteDiagramTexts(source: string): string {
  if (/^\s*(?:graph|flowchart)\b/m.test(source)) return quoteFlow(source);
  if (/^\s*pie\b/m.test(source)) return quotePie(source);
  return /^\s*xychart/m.test(source) ? quoteAxes(source) : source;
}
