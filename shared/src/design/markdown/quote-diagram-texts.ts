const quoted = (text: string): string => `"${text.trim().replaceAll('"', '#quot;')}"`;

/** Neither quoted nor beginning with another bracket, which would be a shape of its own. */
const TEXT = String.raw`(?![\s"[({/\\>]).*?[^"\s]`;
/** What is quoted already, the text of an arrow, a box; behind that comes an arrow, another box or the end of the line. */
const FLOW_TEXT = new RegExp(
  String.raw`"[^"\n]*"|\|[^|"\n]+\||(?<=[\w\u4E00-\u9FFF]\s*)(?:\[${TEXT}\]|\(${TEXT}\)|\{${TEXT}\})(?=\s*(?:$|[;&]|:::|<?--|<?==|-\.|~~~|[ox]--))`,
  'gm',
);

const quoteFlow = (source: string): string =>
  source
    .replaceAll(/(?<=^\s*subgraph\s+)[^[\n"]+$/gm, quoted)
    .replaceAll(FLOW_TEXT, (found) =>
      found.startsWith('"') ? found : `${found[0]}${quoted(found.slice(1, -1))}${found.at(-1)}`,
    );

/** A pie always makes a whole of its slices: beside 45 % and 20 % the rest needs one, or they would read 69 % and 31 %. */
function quotePie(source: string): string {
  let rest = 100;
  let isShare = false;
  const quotedSlices = source.replaceAll(
    /^(\s*)"?([^":\n]+?)"?\s*:\s*(\d[\d.]*)\s*(%?)\s*$/gm,
    (_, indent: string, name: string, size: string, percent: string) => {
      rest -= Number(size);
      isShare ||= percent !== '';
      return `${indent}${quoted(name)} : ${size}`;
    },
  );
  if (!isShare || Math.abs(rest) < 1) return quotedSlices;
  return rest > 0 ? `${quotedSlices.trimEnd()}\n  "其他" : ${rest.toFixed(1)}` : source;
}

const quoteAxes = (source: string): string =>
  source
    .replaceAll(
      /^(\s*x-axis\b.*\[)([^"\n]+)(\]\s*)$/gm,
      (_, start: string, names: string, end: string) => start + names.split(',').map(quoted).join(', ') + end,
    )
    .replaceAll(/^(\s*title\s+)([^"\n]+)$/gm, (_, start: string, title: string) => start + quoted(title))
    .replaceAll(
      /^(\s*[xy]-axis\s+)([^"[\d\s][^"[\n]*?)(?=\s*(?:$|\[|[\d.-]+\s*-->))/gm,
      (_, start: string, name: string) => start + quoted(name),
    );

/**
 * Assistants forget the quotes that the parser wants around texts with brackets, and in some charts around all that is not
 * English: "A[买家 (德国)]", "x-axis [1月, 2月]". Only for diagrams that cannot be drawn otherwise.
 */
export function quoteDiagramTexts(source: string): string {
  if (/^\s*(?:graph|flowchart)\b/m.test(source)) return quoteFlow(source);
  if (/^\s*pie\b/m.test(source)) return quotePie(source);
  return /^\s*xychart/m.test(source) ? quoteAxes(source) : source;
}
