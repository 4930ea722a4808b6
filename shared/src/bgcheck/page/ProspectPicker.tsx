import { DialogClose } from '@/design/controls/modal';
import { LoadingComponent } from '@/design/controls/loading';
import { SegmentedControl } from '@/design/controls/segments';
import { showGlobalToast } from '@/design/theme';
import type { ProspectCompany } from '@/prospects/data/company';
import { changeLifecycle } from '@/prospects/list/selection/change-lifecycle';
import { CompanyCardList } from '@/prospects/shared-parts';
import { useCustomerContext, useCustomerStore } from '@/prospects/store/store';
import { formatProspectQueueHint, formatQueueHint } from '../rules/queue';
import { classifyProspectBackground, type ProspectBackground } from '../rules/prospects';
import { useChecks, useChecksStore } from '../state/context';
import styles from './source.module.css';
import type { Segment, useProspectPick } from './use-prospect-pick';

const PROSPECT_DESCRIPTION = '只给还没有报告的公司生成，已经查过的不会再扣一次。';
const SEGMENTS: [Segment, string][] = [
  ['unchecked', '未背调'],
  ['active', '正在背调'],
  ['checked', '已有报告'],
  ['all', '全部'],
];

/** Why a company cannot be selected. A second report would be charged again. */
const BLOCK_REASONS: Partial<Record<ProspectBackground, string>> = {
  active: '该公司正在背调中，请等待完成后查看报告',
  checked: '该公司已有报告，不会重复生成',
};
const blockReason = (company: ProspectCompany) => BLOCK_REASONS[classifyProspectBackground(company)];

/** Selects prospects to check. */
export function ProspectPicker({ pick }: { pick: ReturnType<typeof useProspectPick> }) {
  const { list, segment, counts, selectProspectSegment } = pick;
  const store = useCustomerStore();
  const queue = useChecks((state) => state.queue);
  const { switchView } = useChecksStore().getState();
  const isLoading = useCustomerContext(
    ({ companiesBootstrapping, companies }) => companiesBootstrapping && !companies.length,
  );
  return (
    <>
      <header className={styles.head}>
        <div>
          <h2>潜客背调</h2>
          <p>{PROSPECT_DESCRIPTION}</p>
          <p>{formatProspectQueueHint(queue)}</p>
        </div>
        <DialogClose onClick={() => switchView('home')} />
      </header>
      {isLoading ? (
        <div className={styles.list}>
          <LoadingComponent isModal={false} displayText="潜客加载中..." />
        </div>
      ) : (
        <>
          <div className={styles.segments}>
            <SegmentedControl
              label="背调情况"
              size="small"
              value={segment}
              onChange={selectProspectSegment}
              segments={SEGMENTS.map(([value, label]) => ({
                value,
                label,
                count: counts[value],
                accessibilityLabel: `${label} ${counts[value]} 家`,
              }))}
            />
            <span>默认只显示未背调且没有进行中任务的公司</span>
          </div>
          <div className={styles.list}>
            <CompanyCardList
              {...list}
              lockSelectionMode
              hidePageTitle
              transparentSurface
              selectionBlockReason={blockReason}
              maxSelection={queue?.remaining_companies}
              onSelectionLimitExceeded={(limit) =>
                showGlobalToast(
                  limit > 0 ? `最多还能选 ${limit} 家，请减少选择或等待已有任务完成` : formatQueueHint(queue),
                  'error',
                )
              }
              onTrashCompanies={async (ids) => Boolean((await changeLifecycle(store, 'trash', ids))?.size)}
            />
          </div>
        </>
      )}
    </>
  );
}
