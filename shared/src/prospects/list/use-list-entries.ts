import { useMemo, useState } from 'react';
import { useStableList } from '@/design/screen';
import { keepRowOrder } from '@/platform/keep-order';
import type { ProspectCompany } from '../data/company';
import { sortCompaniesByMode } from '../rules/sort';
import { useCustomerContext } from '../store/store';
import { buildFlatEntries, buildRoundEntries, pastRoundKey, type Expanded } from './rows/entries';
import type { ListLayout } from './layout';
import type { CompanyCardListProps } from './props';
import { firstSections, followCompanies } from './rows/sections';
import { clampProspectListPage, usePages } from './use-pages';

interface ListState {
  layout: ListLayout;
  isGenerating: boolean;
  /** The companies can be drawn and scrolled. */
  isReady: boolean;
}

const NONE: readonly ProspectCompany[] = [];

/** Splits the companies in two, in their order. */
function split(companies: readonly ProspectCompany[], isSecond: (company: ProspectCompany) => boolean) {
  const second = companies.filter(isSecond);
  return second.length ? [companies.filter((company) => !isSecond(company)), second] : [companies, NONE];
}
const isRelated = ({ acquisition_role }: ProspectCompany) => acquisition_role === 'extra';
const isPast = ({ is_latest_acquisition_round }: ProspectCompany) => is_latest_acquisition_round === false;

/** Sorts the companies, sets some apart, takes the page on show and says what is drawn in which order. */
export function useListEntries(props: CompanyCardListProps, state: ListState) {
  const { companies, trashMode = false, inChatCard = false } = props;
  const { layout, isGenerating, isReady } = state;
  const filterKey = props.listFilterKey ?? `${props.searchQuery}|${JSON.stringify(props.advancedFilter)}`;
  const order = useCustomerContext((store) => store.companyListSortMode);
  const arranged = useMemo(
    () => (trashMode ? companies : sortCompaniesByMode(companies, order)),
    [trashMode, companies, order],
  );
  const listKey = trashMode ? filterKey : `${order}|${filterKey}`;
  // Companies arrive while a search runs: the buttons under the pointer stay those of the same one.
  const { shown: sorted, hoverProps } = useStableList(arranged, { key: listKey, keep: keepRowOrder });
  const { setsRelatedApart, pageSize } = layout;
  const [main = NONE, related = NONE] = useMemo(
    () => (setsRelatedApart ? split(sorted, isRelated) : [sorted, NONE]),
    [setsRelatedApart, sorted],
  );
  const [latest = NONE, past = NONE] = useMemo(
    () => (inChatCard ? split(main, isPast) : [main, NONE]),
    [inChatCard, main],
  );
  const pages = usePages({
    layout,
    count: main.length,
    // Whoever sorts wants to see who comes first.
    filterKey: listKey,
    isReady: isReady && sorted.length > 0,
  });

  const now = {
    // Past rounds have pages, too. Unfolded related companies stay so in another order.
    filterKey: inChatCard ? listKey : filterKey,
    roundKey: useMemo(() => pastRoundKey(past), [past]),
    pastPages: Math.max(1, Math.ceil(past.length / pageSize)),
    relatedCount: related.length,
    mainCount: main.length,
  };
  const [known, setSections] = useState(() => firstSections(now));
  const sections = followCompanies(known, now);
  if (sections !== known) setSections(sections);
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
    /** All of them as they stand below each other, folded sections and other pages too. */
    inOrder: () => [...latest, ...past, ...related],
    hoverProps,
    /** Without those that are set apart. */
    main,
    /** Of these, what the page on show holds. */
    shown,
    pages,
    entries,
    expanded,
    toggle: (section: keyof Expanded) =>
      setSections({ ...sections, expanded: { ...expanded, [section]: !expanded[section] } }),
    past: {
      page: pastPage,
      totalPages: now.pastPages,
      totalCount: past.length,
      onPageChange: (page: number) =>
        setSections({ ...sections, pastPage: clampProspectListPage(page, now.pastPages) }),
    },
  };
}
