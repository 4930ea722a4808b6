import { flushSync } from 'react-dom';
import { createRoot, type Root } from 'react-dom/client';
import { ThemeProvider } from '@/design/theme/theme-context';
import type { ProspectCompany } from '@/prospects/data/company';
import { CompanyCardList } from '@/prospects/list/CompanyCardList';
import { exampleCompanies, Stage } from '@/prospects/examples/example-lists';
import '../../../renderer/page-styles';

declare global {
  interface Window {
    /** Resolves when the rows can be painted. Without a number it removes the list. */
    showList?: (count?: number) => Promise<void>;
    /** Ids of the rows rendered since the list was shown or this array was emptied. */
    drawnRows?: number[];
  }
}

const drawn: number[] = (window.drawnRows = []);
const lists = new Map<number, ProspectCompany[]>();

/** Records when a row is rendered: rows read `is_read` of their company. */
function companies(count: number): ProspectCompany[] {
  const existing = lists.get(count);
  if (existing) return existing;
  const made = exampleCompanies(count).map((company) =>
    Object.defineProperty(company, 'is_read', { get: () => drawn.push(company.id) > 0 }),
  );
  lists.set(count, made);
  return made;
}

const box = document.getElementById('root') as HTMLElement;
let root: Root | undefined;
const painted = () =>
  new Promise<void>((resolve) => {
    requestAnimationFrame(() => setTimeout(resolve));
  });

window.showList = async (count) => {
  if (count === undefined) {
    root?.unmount();
    root = createRoot(box);
    return painted();
  }
  flushSync(() =>
    root?.render(
      <ThemeProvider>
        <Stage width={1100} height={780}>
          <CompanyCardList companies={companies(count)} pickerMode lockSelectionMode />
        </Stage>
      </ThemeProvider>,
    ),
  );
  return painted();
};
