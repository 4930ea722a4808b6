import { useState } from 'react';
import type { GalleryEntry } from '@/design/gallery-entry';
import { EMPTY_PROSPECT_ADVANCED_FILTER } from '../filter/model';
import type { CustomerContextValue } from '../store/store';
import { CompanyCardList } from './CompanyCardList';
import { exampleCompanies, Stage } from '../examples/example-lists';
import type { CompanyCardListProps } from './props';

interface StageProps {
  state?: Partial<CustomerContextValue>;
  width?: number;
  height?: number;
}

const show = (props: CompanyCardListProps, stageProps: StageProps = {}) =>
  function Shown() {
    const [searchQuery, onSearchQueryChange] = useState(props.searchQuery ?? '');
    const [advancedFilter, onAdvancedFilterChange] = useState(
      props.advancedFilter ?? EMPTY_PROSPECT_ADVANCED_FILTER,
    );
    const query = { searchQuery, onSearchQueryChange, advancedFilter, onAdvancedFilterChange };
    return (
      <Stage {...stageProps}>
        <CompanyCardList {...query} filterOptionCompanies={props.companies} {...props} />
      </Stage>
    );
  };

const nothing = () => undefined;
const done = () => Promise.resolve(true);
const page: Partial<CompanyCardListProps> = {
  onOpenDetail: nothing,
  onOpenImport: nothing,
  onOpenTrash: nothing,
  onTrashCompanies: done,
};
const rounds = exampleCompanies(30).map((company) => ({
  ...company,
  is_latest_acquisition_round: company.id < 4,
  is_deleted: company.id === 2,
}));
const some = exampleCompanies(5);
const panel = { width: 460 };

/** The list as embedded in each screen. */
export default {
  title: '潜客列表',
  wide: true,
  states: {
    潜客页: show({ companies: exampleCompanies(45), ...page }),
    潜客页较窄: show({ companies: exampleCompanies(45), ...page }, { width: 700 }),
    只有一家: show({ companies: exampleCompanies(1), ...page }, { height: 320 }),
    只有相关公司: show({ companies: exampleCompanies(2, { acquisition_role: 'extra' }), ...page }),
    还没有潜客: show({ companies: [], ...page }, { height: 320 }),
    加载中: show({ companies: [], ...page }, { height: 320, state: { companiesBootstrapping: true } }),
    加载失败: show({ companies: [], ...page }, { height: 320, state: { companiesFailed: true } }),
    只读到一部分: show({ companies: some, ...page }, { height: 320, state: { companiesFailed: true } }),
    没有符合条件的: show({ companies: [], searchQuery: 'abc', ...page }, { height: 320 }),
    批量操作: show(
      { companies: some, ...page, selectionMode: true },
      { state: { selectedCompanyIds: [1, 3] } },
    ),
    回收站: show({ companies: some, trashMode: true, onCloseTrash: nothing, onRestoreCompanies: done }),
    聊天旁的列表: show(
      {
        companies: rounds,
        inChatCard: true,
        onOpenDetail: nothing,
        onTrashCompanies: done,
        onRequestMoreCustomers: nothing,
        onRestoreCompanies: done,
      },
      panel,
    ),
    分享的列表: show({ companies: some, inChatCard: true, readOnly: true, onOpenDetail: nothing }, panel),
    加入触达池时选择: show({
      companies: exampleCompanies(400),
      pickerMode: true,
      lockSelectionMode: true,
      selectionBlockReason: ({ key_contact }) => (key_contact?.length ? undefined : '没有关键联系人'),
    }),
    预览: show({ companies: some, pickerMode: true, readOnly: true, disableDetailOpen: true }),
    选择背调对象: show(
      { companies: exampleCompanies(45), lockSelectionMode: true, maxSelection: 2, hidePageTitle: true },
      { state: { selectedCompanyIds: [1, 3] } },
    ),
    受众工作台: show({
      companies: some,
      externalList: true,
      hidePageTitle: true,
      openDetailOnPress: true,
      stretchContent: true,
      listQueryTrailingSlot: <strong>受众</strong>,
      listFooterSlot: <span>页尾</span>,
    }),
  },
} satisfies GalleryEntry;
