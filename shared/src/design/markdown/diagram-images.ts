import { walkTokens, type Token, type Tokens } from 'marked';
import { LIGHT_COLORS } from '@/design/tokens';
import { languageOf } from './blocks';
import { renderDiagram } from './render-diagram';

/** Scale factor for sharp text in print. */
const SCALE = 2;
/** The resolution (dpi) at which an image has the same size as on the screen. */
const SCREEN_DENSITY = 96 * SCALE;
/** The printable area of a page, in inches. */
const [PAGE_WIDTH, PAGE_HEIGHT] = [5.8, 8];

/** Sets the resolution in the header of a JPEG, so that word processors do not show it too large for the page. */
function setDensity(address: string, density: number): string {
  const [head = '', content = ''] = address.split(',');
  const file = Uint8Array.from(atob(content), (character) => character.charCodeAt(0));
  file.set([1, density >> 8, density & 255, density >> 8, density & 255], 13);
  return `${head},${btoa(Array.from(file, (byte) => String.fromCharCode(byte)).join(''))}`;
}

/** Renders a diagram to a JPEG data URL. */
async function renderToJpeg(source: string, id: string): Promise<string> {
  const markup = await renderDiagram(id, source, LIGHT_COLORS.BG_3);
  const svg = new DOMParser().parseFromString(markup, 'text/html').querySelector('svg');
  const [, , width = 0, height = 0] = (svg?.getAttribute('viewBox') ?? '').split(/[\s,]+/).map(Number);
  if (!svg || !width || !height) throw new Error('the drawing has no size');
  svg.setAttribute('width', String(width));
  svg.setAttribute('height', String(height));
  const image = new Image();
  image.src = `data:image/svg+xml,${encodeURIComponent(new XMLSerializer().serializeToString(svg))}`;
  await image.decode();
  const canvas = document.createElement('canvas');
  [canvas.width, canvas.height] = [width * SCALE, height * SCALE];
  const context = canvas.getContext('2d')!;
  context.fillStyle = '#fff';
  context.fillRect(0, 0, canvas.width, canvas.height);
  context.drawImage(image, 0, 0, canvas.width, canvas.height);
  const density = Math.max(SCREEN_DENSITY, canvas.width / PAGE_WIDTH, canvas.height / PAGE_HEIGHT);
  return setDensity(canvas.toDataURL('image/jpeg', 0.95), Math.ceil(density));
}

/** Replaces diagrams by images, for programs without mermaid support. Invalid diagrams stay unchanged. */
export async function replaceDiagramsByImages(tokens: Token[]): Promise<void> {
  const diagrams: Tokens.Code[] = [];
  void walkTokens(tokens, (token) => {
    if (token.type === 'code' && languageOf(token['lang']).toLowerCase() === 'mermaid')
      diagrams.push(token as Tokens.Code);
  });
  for (const [index, diagram] of diagrams.entries()) {
    try {
      const href = await renderToJpeg(diagram.text, `exported-diagram-${index}`);
      const image = { type: 'image', raw: diagram.raw, href, title: null, text: '', tokens: [] };
      Object.assign(diagram, { type: 'paragraph', tokens: [image] });
    } catch (error) {
      console.warn('A diagram could not be drawn for a document:', error);
    }
  }
}
