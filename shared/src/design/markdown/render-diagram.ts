import { loadMermaid } from './mermaid-engine';
import { preprocessContent } from './preprocess-content';
import { quoteDiagramTexts } from './quote-diagram-texts';

/** Renders a diagram. Tries ASCII punctuation first, then the original source, then additional quotes. */
export async function renderDiagram(id: string, source: string, secondary: string): Promise<string> {
  const mermaid = await loadMermaid(secondary);
  const renderText = async (text: string) => {
    try {
      return (await mermaid.render(id, text)).svg;
    } finally {
      // After an error mermaid leaves its temporary element in the page.
      document.getElementById(`d${id}`)?.remove();
    }
  };
  const normalized = preprocessContent(source);
  const alternatives = new Set([source, quoteDiagramTexts(normalized)]);
  alternatives.delete(normalized);
  let result = renderText(normalized);
  for (const text of alternatives) result = result.catch(() => renderText(text));
  return result;
}
