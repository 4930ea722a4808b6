import { loadMermaid } from './mermaid-engine';
import { preprocessContent } from './preprocess-content';
import { quoteDiagramTexts } from './quote-diagram-texts';

/** Draws the text with plain punctuation; where that spoils a valid diagram as it was written, else with more quotes. */
export async function drawDiagram(id: string, source: string, secondary: string): Promise<string> {
  const mermaid = await loadMermaid(secondary);
  const draw = async (text: string) => {
    try {
      return (await mermaid.render(id, text)).svg;
    } finally {
      // The renderer's own work box stays behind when it fails.
      document.getElementById(`d${id}`)?.remove();
    }
  };
  const folded = preprocessContent(source);
  const others = new Set([source, quoteDiagramTexts(folded)]);
  others.delete(folded);
  let drawing = draw(folded);
  for (const text of others) drawing = drawing.catch(() => draw(text));
  return drawing;
}
