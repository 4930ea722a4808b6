import { useState } from 'react';
import { buildCompanyBasicQuote } from '@/conversation/company-quote';
import { LoadingComponent } from '@/design/controls/loading';
import { GeneralMobileHeader } from '@/design/controls/phone';
import { useOverlay } from '@/design/overlay';
import { useIsPhone } from '@/design/theme';
import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES } from '@/routing/paths';
import { EMPTY_PROSPECT_ADVANCED_FILTER } from '../filter/model';
import { applyProspectTextSearch } from '../filter/search';
import { CustomerProspectFilterHeader } from '../filter/tag-bar/CustomerProspectFilterHeader';
import { CustomerProspectTagBar } from '../filter/tag-bar/CustomerProspectTagBar';
import { TagsFailure } from '../grouping/TagsFailure';
import { useAllTags } from '../grouping/use-all-tags';
import { useProspectImport } from '../import/use-prospect-import';
import { changeLifecycle } from '../list/selection/change-lifecycle';
import { CompanyCardList } from '../list/CompanyCardList';
import type { CompanyCardListProps } from '../list/props';
import { useChatComposer } from '../profile/use-chat-composer';
import { triggerProspectGroupCountsChanged } from '../rules/group-counts';
import { filterCompaniesByUserId } from '../rules/scope';
import { useScopedProspectTags } from '../rules/use-scoped-tags';
import { useCustomerStore } from '../store/store';
import { useDetailPanel } from './detail/use-detail-panel';
import { emptyStateOf } from './empty-state';
import { usePublishToSidebar } from './nav/nav-snapshot';
import { useSaveFilters, useRestoredFilters } from './filter-history';
import styles from './page.module.css';
import { CustomerPageShell } from './CustomerPageShell';
import { MemberPicker } from './slots';
import { useRecycleBin } from './use-recycle-bin';
import { useListRefresh } from './use-list-refresh';
import { useGroupCompanies } from './use-group-companies';
import { useGroups, type ChosenGroup } from './use-groups';
import { useManageDialogs } from './use-manage-dialogs';
import { useMemberScope } from './use-member-scope';
import { useFilteredList } from './use-filtered-list';

/** The prospect page: all companies of the user, with filters, sorting, batch actions and the recycle bin. */
export default function CustomerPage() {
  const store = useCustomerStore();
  const isPhone = useIsPhone();
  // `member` is the colleague whose prospects an administrator views; null for the user's own.
  const { isAdmin, member, isOwn, companies } = useMemberScope();
  const allTags = useAllTags();
  const tags = useScopedProspectTags(allTags, member);
  const restored = useRestoredFilters();
  const groups = useGroups(member, restored?.group);
  const chosenGroup = useGroupCompanies(groups.chosen);
  const list = useFilteredList({
    companies,
    groupCompanies: chosenGroup.companies,
    tags,
    allTags,
    seaGroups: groups.seaGroups,
    restored,
  });
  useSaveFilters({ choice: list.choice, search: list.search, group: groups.chosen });
  const bin = useRecycleBin();
  const panel = useDetailPanel();
  const openComposer = useChatComposer();
  const [isSelecting, setIsSelecting] = useState(false);
  const [shownMember, setShownMember] = useState(member);
  if (shownMember !== member) {
    setShownMember(member);
    setIsSelecting(false);
    bin.setIsOpen(false);
    list.clearTagsAndGroups();
    // Closes the colleague's companies. The user's own stay open, because they may be being edited.
    if (shownMember !== null) {
      const previousCompanies = filterCompaniesByUserId(store.getState().companies, shownMember);
      panel.closeCompanies(new Set(previousCompanies.map(({ id }) => id)));
    }
  }
  const canManage = member === null;
  const { openTags, openGroups, openNewGroup, manageDialog } = useManageDialogs(canManage);
  const { openImport, importDialog } = useProspectImport();
  useListRefresh();

  const showBin = (isOpen: boolean) => {
    setIsSelecting(false);
    store.getState().clearSelectedCompanies();
    list.setSearch('');
    bin.setIsOpen(isOpen);
    // Another device may have restored some.
    if (!isOpen) void store.getState().refreshCompanies();
  };
  // Selecting a tag or group also closes the recycle bin.
  const chooseTag = (id: number | null) => {
    if (bin.isOpen) showBin(false);
    list.chooseTag(id);
  };
  const chooseGroup = (group: ChosenGroup | null) => {
    if (bin.isOpen) showBin(false);
    groups.choose(group);
  };

  const tagId = list.tag?.id ?? null;
  usePublishToSidebar(groups, {
    allCount: list.counts?.all ?? null,
    isAllShown: tagId === null && groups.chosen === null,
    onShowAll() {
      chooseTag(null);
      groups.choose(null);
    },
    onSelect: chooseGroup,
    onPressManage: canManage ? openGroups : undefined,
    onPressAddSeaGroup: canManage ? openNewGroup : undefined,
  });

  useOverlay({ open: bin.isOpen, kind: 'dialog', onEscape: () => showBin(false) });
  const trash = async (ids: readonly number[]) => {
    const trashed = await changeLifecycle(store, 'trash', ids);
    if (!trashed) return false;
    panel.closeCompanies(trashed);
    chosenGroup.onTrashed(trashed);
    return trashed.size > 0;
  };
  const restore = async (ids: readonly number[]) => {
    const restoredIds = await changeLifecycle(store, 'restore', ids, bin.companies);
    if (!restoredIds) return false;
    bin.onRestored(restoredIds);
    triggerProspectGroupCountsChanged();
    return restoredIds.size > 0;
  };

  const { seaGroups, chosen } = groups;
  const modeProps: CompanyCardListProps = bin.isOpen
    ? {
        trashMode: true,
        companies: applyProspectTextSearch(bin.companies, list.appliedSearch),
        filterOptionCompanies: bin.companies,
        availableTags: [],
        seaGroups: [],
        advancedFilter: EMPTY_PROSPECT_ADVANCED_FILTER,
        emptyContent: bin.placeholder,
        onCloseTrash: () => showBin(false),
        onRestoreCompanies: restore,
      }
    : {
        companies: list.shown,
        filterOptionCompanies: list.optionCompanies,
        availableTags: list.filterTags,
        seaGroups,
        advancedFilter: list.filter,
        onAdvancedFilterChange: list.changeFilter,
        ...emptyStateOf({ groups, chosenGroup, tag: list.tag, allTags, canManage }),
        hideLoadMoreIndicator: chosen !== null,
        onOpenImport: isSelecting || isPhone ? undefined : openImport,
        onOpenTrash: isOwn ? () => showBin(true) : undefined,
        onTrashCompanies: trash,
        onOpenDetail: panel.openCompany,
        onOpenAnalysisTab: panel.openChat,
        onOpenReportPreviewTab: panel.openReport,
        onOpenChatComposer: openComposer,
        onBatchQuoteFollowUp: (selected) =>
          openComposer({ quotes: selected.map(buildCompanyBasicQuote), forceNewChat: true }),
      };
  const tagChoice = {
    tags,
    activeFilterTagId: tagId,
    onSelectFilter: chooseTag,
    tagCounts: list.counts,
    showManageButton: canManage,
    onPressManage: openTags,
  };
  return (
    <CustomerPageShell label="潜客管理" panel={panel} onOpenComposer={openComposer}>
      {isPhone ? (
        <>
          <PhoneHeader
            isSelecting={isSelecting}
            onLeaveSelection={() => setIsSelecting(false)}
            canManage={canManage}
          />
          <CustomerProspectTagBar
            {...tagChoice}
            leadingSlot={
              isAdmin ? (
                <div className={styles.member}>
                  <MemberPicker placeholder="查看其他成员潜客" />
                </div>
              ) : null
            }
          />
        </>
      ) : null}
      <div className={styles.list}>
        <CompanyCardList
          {...modeProps}
          transparentSurface
          searchQuery={list.search}
          onSearchQueryChange={list.setSearch}
          selectionMode={isSelecting}
          onSelectionModeChange={setIsSelecting}
          onBatchAddToGroupSuccess={groups.onJoinedGroup}
          onBatchAddToOutreachPoolSuccess={groups.onJoinedPool}
          listFilterKey={JSON.stringify([member, bin.isOpen, tagId, chosen, list.appliedSearch, list.filter])}
          filterHeaderSlot={
            bin.isOpen ? null : (
              <>
                <TagsFailure />
                <CustomerProspectFilterHeader {...tagChoice} />
              </>
            )
          }
        />
        {chosenGroup.isLoading && !bin.isOpen ? (
          <div className={styles.cover}>
            <LoadingComponent isModal={false} showCard displayText="潜客加载中..." />
          </div>
        ) : null}
      </div>
      {importDialog}
      {manageDialog}
    </CustomerPageShell>
  );
}

const manageOnPhone = () => navigation.navigate(NAVIGATION_ROUTES.CUSTOMER_TAG_MANAGE_MODAL);

interface PhoneHeaderProps {
  isSelecting: boolean;
  onLeaveSelection: () => void;
  canManage: boolean;
}
function PhoneHeader({ isSelecting, onLeaveSelection, canManage }: PhoneHeaderProps) {
  let action = canManage ? { text: '管理标签/分组', run: manageOnPhone } : null;
  if (isSelecting) action = { text: '退出批量操作', run: onLeaveSelection };
  return (
    <GeneralMobileHeader
      title={isSelecting ? '' : '潜客列表'}
      showBackButton={false}
      minHeight={56}
      rightActions={
        action ? (
          <button type="button" className={styles.action} onClick={action.run}>
            {action.text}
          </button>
        ) : null
      }
    />
  );
}
