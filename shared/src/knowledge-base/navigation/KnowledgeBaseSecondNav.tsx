import { optionalData } from '@/core/reading';
import { ControlGroup } from '@/design/controls/group';
import { readReportFileIdFromPath } from '@/routing/report-link';
import { isKbCreated } from '../api/task-state';
import { KbIcon, type KbIconName } from '../kit';
import { useKbOverview } from '../use-kb-overview';
import type { KbView } from '../view/address';
import { useKnowledgeBaseCreated, useKnowledgeBaseNav } from '../view/directory';
import { DEFAULT_DELIVERABLE_SLUG, DELIVERABLE_META, KNOWLEDGE_BASE_VIEW_ITEMS } from '../view/entries';
import { openKb, useKbRoute } from '../view/navigate';
import { firstKnowledgeBasePagePath } from '../view/tree';
import { Directory } from './Directory';
import styles from './nav.module.css';

const FRESH_FOR_MS = 5 * 60 * 1000;

/** The directory of pages. The page of a report does not load it into the store, so it is then read from the overview. */
function useDirectory() {
  const nav = useKnowledgeBaseNav();
  const created = useKnowledgeBaseCreated();
  const overview = optionalData(useKbOverview(FRESH_FOR_MS));
  if (created !== null || !overview) return { nav, created: created === true };
  return { nav: overview.nav ?? [], created: isKbCreated(overview) };
}

/** The sidebar's panel: the views, and below them the pages or documents of the open one. */
export function KnowledgeBaseSecondNav() {
  const { nav, created } = useDirectory();
  const { view: lastView, pagePath, deliverableSlug } = useKbRoute();
  // A report belongs to the files, whichever view was open before.
  const view = readReportFileIdFromPath() ? 'files' : lastView;
  const items = KNOWLEDGE_BASE_VIEW_ITEMS.filter(
    ({ key }) => created || key === 'overview' || key === 'files',
  );
  // `openKb` uses only the parameters of the view.
  const open = (next: KbView) =>
    openKb(
      {
        view: next,
        pagePath: firstKnowledgeBasePagePath(nav),
        deliverableSlug: DEFAULT_DELIVERABLE_SLUG,
      },
      'push',
    );
  return (
    <nav className={styles['nav']} aria-label="企业档案">
      <h2>企业档案</h2>
      <ControlGroup role="group" label="视图">
        {items.map(({ key, label, icon }) => (
          <Row
            key={key}
            icon={icon}
            label={label}
            name={`企业档案 · ${label}`}
            isCurrent={key === view}
            onPress={() => open(key)}
          />
        ))}
      </ControlGroup>
      {created && view === 'wiki' ? <Directory nav={nav} pagePath={pagePath} /> : null}
      {created && view === 'deliverables' ? (
        <ControlGroup role="group" label="业务档案" className={styles['subList']}>
          {DELIVERABLE_META.map(({ slug, label, icon }) => (
            <Row
              key={slug}
              icon={icon}
              label={label}
              name={`业务档案 · ${label}`}
              isCurrent={slug === deliverableSlug}
              onPress={() => openKb({ view: 'deliverables', deliverableSlug: slug }, 'push')}
            />
          ))}
        </ControlGroup>
      ) : null}
    </nav>
  );
}

interface RowProps {
  icon: string;
  label: string;
  /** For screen readers. */
  name: string;
  isCurrent: boolean;
  onPress: () => void;
}
const Row = ({ icon, label, name, isCurrent, onPress }: RowProps) => (
  <button
    type="button"
    className={styles['row']}
    aria-label={name}
    aria-current={isCurrent || undefined}
    onClick={onPress}
  >
    <KbIcon name={icon as KbIconName} size={14} />
    <span className="sw-one-line">{label}</span>
  </button>
);
