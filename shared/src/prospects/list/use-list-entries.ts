import { useMemo, useState } from 'react';
import { useStableList } from '@/design/screen';
import { keepRowOrder } from '@/platform/keep-order';
import type { ProspectCompany } from '../data/company';
import { sortCompaniesByMode } from '../rules/sort';
import { useCustomerContext } from '../store/store';
import { buildFlatEntries, buildRoundEntries, pastRoundKey, type Expanded } from './rows/entries';
import type { ListLayout } from './layout';
import type { CompanyCardListProps } from './props';
import { initialSections, updateSections } from './rows/sections';
import { clampProspectListPage, usePages } from './use-pages';

interface ListState {
  layout: ListLayout;
  isGenerating: boolean;
  /** The list can be rendered and scrolled. */
  isReady: boolean;
}

const NONE: readonly ProspectCompany[] = [];

/** Splits the companies into two lists in the same order. */
function split(
  companies: readonly ProspectCompany[],
  isSecond: (company: ProspectCompany) => boolean,
): [first: readonly ProspectCompany[], second: readonly ProspectCompany[]] {
  const second = companies.filter(isSecond);
  return second.length ? [companies.filter((company) => !isSecond(company)), second] : [companies, NONE];
}
const isRelated = ({ acquisition_role }: ProspectCompany) => acquisition_role === 'extra';
const isPast = ({ is_latest_acquisition_round }: ProspectCompany) => is_latest_acquisition_round === false;

/** Sorts and groups the companies, selects the current page and builds the entries to render. */
export function useListEntries(props: CompanyCardListProps, state: ListState) {
  const { companies, trashMode = false, inChatCard = false } = props;
  const { layout, isGenerating, isReady } = state;
  const filterKey = props.listFilterKey ?? `${props.searchQuery}|${JSON.stringify(props.advancedFilter)}`;
  const order = useCustomerContext((store) => store.companyListSortMode);
  const sortedCompanies = useMemo(
    () => (trashMode ? companies : sortCompaniesByMode(companies, order)),
    [trashMode, companies, order],
  );
  const listKey = trashMode ? filterKey : `${order}|${filterKey}`;
  // Keeps the order stable under the pointer while new companies arrive.
  const { shown: sorted, hoverProps } = useStableList(sortedCompanies, { key: listKey, keep: keepRowOrder });
  const { separatesRelated, pageSize } = layout;
  const [main, related] = useMemo(
    () => split(sorted, (company) => separatesRelated && isRelated(company)),
    [separatesRelated, sorted],
  );
  const [latest, past] = useMemo(
    () => split(main, (company) => inChatCard && isPast(company)),
    [inChatCard, main],
  );
  const pages = usePages({
    layout,
    count: main.length,
    listKey,
    isReady: isReady && sorted.length > 0,
  });

  const summary = {
    listKey,
    filterKey,
    roundKey: useMemo(() => pastRoundKey(past), [past]),
    pastPages: Math.max(1, Math.ceil(past.length / pageSize)),
    relatedCount: related.length,
    mainCount: main.length,
  };
  const [storedSections, setSections] = useState(() => initialSections(summary));
  const sections = updateSections(storedSections, summary);
  if (sections !== storedSections) setSections(sections);
  const { expanded, pastPage } = sections;

  const { first, last } = pages;
  const shown = useMemo(() => main.slice(first, last), [main, first, last]);
  const entries = useMemo(
    () =>
      inChatCard
        ? buildRoundEntries({
            latest,
            past,
            shownPast: past.slice((pastPage - 1) * pageSize, pastPage * pageSize),
            expanded,
            isGenerating,
          })
        : buildFlatEntries({ shown, mainCount: main.length, related, expanded, isGenerating }),
    [inChatCard, latest, past, pastPage, pageSize, expanded, isGenerating, shown, main.length, related],
  );
  return {
    sorted,
    /** All companies in display order, including collapsed sections and other pages. */
    listInOrder: () => [...latest, ...past, ...related],
    hoverProps,
    /** All companies without the separate related ones. */
    main,
    /** The part of `main` on the current page. */
    shown,
    /** The companies of the latest round; those of all rounds outside chats. */
    latest,
    pages,
    entries,
    expanded,
    toggle: (section: keyof Expanded) =>
      setSections({ ...sections, expanded: { ...expanded, [section]: !expanded[section] } }),
    /** Props of the pager of the earlier rounds. */
    pastPager: {
      page: pastPage,
      totalPages: summary.pastPages,
      totalCount: past.length,
      onPageChange: (page: number) =>
        setSections({ ...sections, pastPage: clampProspectListPage(page, summary.pastPages) }),
    },
  };
}
