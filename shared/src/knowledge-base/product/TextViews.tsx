import { useState, type RefObject } from 'react';
import type { KbOverview } from '../api/records';
import { numOf } from '../kit/text-formats';
import { deliverableSlugOf } from '../markdown/references';
import { KbDeliverablesPage } from '../readers/KbDeliverablesPage';
import { KbWikiPage } from '../readers/KbWikiPage';
import { KbSearchPage } from '../search/KbSearchPage';
import { KbBuildsPage } from '../shared-parts';
import type { KbRoute } from '../view/address';
import { openKb } from '../view/navigate';
import { ProblemStrip, type Problem } from './ProblemStrip';

interface TextViewsProps {
  overview: KbOverview;
  route: KbRoute;
  company: string;
  scrollRef: RefObject<HTMLElement | null>;
  refreshToken: number;
  onOpenPage: (path: string) => void;
  onOpenDeliverable: (slug: string) => void;
  onTitleChange: (title: string) => void;
}

/** The views other than overview and files. */
export function TextViews(props: TextViewsProps) {
  const { overview, route, company, onTitleChange, ...reader } = props;
  const { onOpenPage, onOpenDeliverable } = reader;
  const [problem, setProblem] = useState<Problem | null>(null);
  switch (route.view) {
    case 'wiki':
      return (
        <KbWikiPage
          {...reader}
          nav={overview.nav ?? []}
          pagePath={route.pagePath}
          statsSources={numOf(overview.stats?.sources)}
          onTitleChange={onTitleChange}
        />
      );
    case 'deliverables':
      return (
        <KbDeliverablesPage
          {...reader}
          items={overview.deliverables ?? []}
          slug={route.deliverableSlug}
          company={company}
          onBack={() => openKb({ view: 'deliverables' })}
        />
      );
    case 'builds':
      return <KbBuildsPage {...{ onOpenPage, onOpenDeliverable }} />;
    default:
      return (
        <>
          {problem ? <ProblemStrip {...problem} /> : null}
          <KbSearchPage
            query={route.searchQuery ?? ''}
            onChangeQuery={(searchQuery) => openKb({ view: 'search', searchQuery }, 'replace')}
            onOpenPage={onOpenPage}
            onOpenDeliverable={(path) => onOpenDeliverable(deliverableSlugOf(path))}
            onError={(text, retry) => setProblem(text === null ? null : { text, retry })}
          />
        </>
      );
  }
}
