import type { KbChange } from '../write-changes';
import texts from './profile.txt?raw';

/** A lamp factory: the seeded company, and the example content for unknown web sites. */

export interface Company {
  name: string;
  /** Host of its web site. */
  site: string;
}

/** The pages of the site and the documents written from them, by path. */
const sectionsFor = ({ name, site }: Company): [path: string, text: string][] =>
  texts
    .replaceAll('{name}', () => name)
    .replaceAll('{site}', () => site)
    .split(/^=== /m)
    .slice(1)
    .map((section) => {
      const end = section.indexOf('\n');
      return [section.slice(0, end), section.slice(end).trim()];
    });
const isDocument = (path: string): boolean => path.startsWith('deliverables/');

const lastOf = (path: string) => path.slice(path.lastIndexOf('/') + 1);

/** Creates a page that was read from a web site. */
const textPage = ({ site }: Company, path: string, text: string, index: number): KbChange => ({
  path: `/wiki/${path}.md`,
  content: `# ${lastOf(path.replace(/\/index$/, ''))}\n\n${text}\n`,
  facts: { domain: site, sources: [`https://${site}/${index ? `page-${index}.html` : ''}`] },
});

/** All pages of the web site, in the order in which they are read. */
export const pagesOf = (company: Company): KbChange[] =>
  sectionsFor(company)
    .filter(([path]) => !isDocument(path))
    .map(([path, text], index) => textPage(company, path, text, index));

export const documentsOf = (company: Company): KbChange[] =>
  sectionsFor(company)
    .filter(([path]) => isDocument(path))
    .map(([path, text]) => ({ path: `/${path}.md`, content: `${text}\n` }));
