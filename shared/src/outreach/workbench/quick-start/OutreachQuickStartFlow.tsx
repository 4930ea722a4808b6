import { ArrowLeft } from 'lucide-react';
import { useEffect, useState } from 'react';
import { useStore } from 'zustand';
import { Button } from '@/design/controls/button';
import { Spinner } from '@/design/controls/loading';
import { ConfirmDialog } from '@/design/controls/modal';
import { useBackHandler } from '@/design/overlay';
import { useOptionalProfileModal } from '@/navigation/profile-modal';
import { CustomerSeaGroupManageModal } from '@/prospects/shared-parts';
import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES } from '@/routing/paths';
import {
  QuickStartContext,
  useQuickStartContext,
  useQuickStartState,
  type QuickStartContextValue,
} from './context';
import { DraftPreview } from './DraftPreview';
import { ManualForm } from './ManualForm';
import type { OutreachQuickStartFlowProps } from './props';
import styles from './quick-start.module.css';
import { OutreachQuickStartProgressCard } from './OutreachQuickStartProgressCard';
import { OutreachQuickStartScopeModal } from './OutreachQuickStartScopeModal';
import { SourceChooser } from './SourceChooser';
import { useQuickStart } from './use-quick-start';

const CLOSE_ANIMATION_MS = 200;

/** Sets up a new assistant: from a generated draft, or filled in manually. */
export function OutreachQuickStartFlow(props: OutreachQuickStartFlowProps) {
  const { onBack } = props;
  const { quickStart, sources, tier, layout, isLoading } = useQuickStart(props);
  const settings = useOptionalProfileModal();
  const [dialog, setDialog] = useState<'scope' | 'groups' | null>(null);
  const draft = useStore(quickStart.store, (state) => state.draft);
  const isAskingAuto = useStore(quickStart.store, ({ fullAutoConsent }) => fullAutoConsent === 'asking');
  const context: QuickStartContextValue = {
    quickStart,
    sources,
    tier,
    layout,
    goAcquire: () => navigation.navigate(NAVIGATION_ROUTES.CHAT),
    openMailboxes: () => settings?.openProfileModal('outreachAccounts'),
    openScope: () => setDialog('scope'),
    manageSeaGroups: () => setDialog('groups'),
  };
  const closeDialog = () => setDialog(null);
  return (
    <QuickStartContext value={context}>
      <div className={styles.screen} data-quick-start>
        {onBack ? (
          <div className={styles.top}>
            <Button tone="quiet" Icon={ArrowLeft} data-flush-left onClick={onBack}>
              返回触达工作台
            </Button>
          </div>
        ) : null}
        {isLoading ? (
          <div className={styles.loading} role="status">
            <Spinner size={36} />
            正在检查企业档案、潜客与发信邮箱就绪状态…
          </div>
        ) : (
          <Phase />
        )}
      </div>
      <ConfirmDialog
        visible={isAskingAuto}
        title="确认开启全自动发信？"
        description="这份配置建议全自动执行：开发信将在审批队列自动放行并按工作时段发出，不再等待人工确认。确定现在开启吗？"
        confirmText="确认开启全自动"
        cancelText="返回修改"
        onClose={() => quickStart.confirmAuto(false)}
        onConfirm={() => quickStart.confirmAuto(true)}
      />
      {dialog === 'scope' ? (
        <OutreachQuickStartScopeModal
          seaGroups={sources.seaGroups}
          initialSeaGroupIds={draft.seaGroupIds}
          initialCompanyIds={draft.companyBasicIds}
          onClose={closeDialog}
          onConfirm={(scope) => {
            quickStart.update(scope);
            closeDialog();
          }}
          onManageSeaGroups={context.manageSeaGroups}
        />
      ) : null}
      {dialog === 'groups' ? (
        <CustomerSeaGroupManageModal
          onClose={closeDialog}
          onGroupsChanged={() => void sources.reloadCounts()}
        />
      ) : null}
    </QuickStartContext>
  );
}

function Phase() {
  const { quickStart } = useQuickStartContext();
  const phase = useQuickStartState((state) => state.phase);
  const generating = useQuickStartState((state) => state.generating);
  const creating = useQuickStartState((state) => state.creating);
  if (phase === 'generating')
    return (
      <OutreachQuickStartProgressCard
        mode="generating"
        source={generating.source}
        currentStepKey={generating.step}
        errorMessage={generating.error}
        onRetry={() => void quickStart.generate(generating.source)}
        onSwitchManual={quickStart.switchToManual}
      />
    );
  if (phase === 'submitting')
    return (
      <OutreachQuickStartProgressCard
        mode="creating"
        currentStepKey={creating.step}
        errorMessage={creating.error}
        onRetry={() => void quickStart.submit()}
        onSwitchManual={quickStart.leaveCreation}
      />
    );
  return phase === 'preview' ? <DraftPreview /> : <SourceStep />;
}

/** Keeps the form mounted until its closing animation has ended. */
function useMountedWhileClosing(isOpen: boolean): boolean {
  const [isMounted, setMounted] = useState(isOpen);
  useEffect(() => {
    if (isOpen) return setMounted(true);
    const timer = setTimeout(() => setMounted(false), CLOSE_ANIMATION_MS);
    return () => clearTimeout(timer);
  }, [isOpen]);
  return isOpen || isMounted;
}

function SourceStep() {
  const { quickStart, layout } = useQuickStartContext();
  const isFormOpen = useQuickStartState((state) => state.isFormOpen);
  const isFormShown = useMountedWhileClosing(isFormOpen);
  const isSelectorCollapsed = useQuickStartState((state) => state.isSelectorCollapsed);
  const isOverlay = layout === 'overlay';
  useBackHandler(isFormOpen && (isOverlay || isSelectorCollapsed), quickStart.closeForm);
  const isFormAlone = isFormShown && isSelectorCollapsed && !isOverlay;
  return (
    <div
      className={styles.choosing}
      data-form={isFormShown || undefined}
      data-alone={isFormAlone || undefined}
    >
      {isOverlay && isFormShown ? (
        <Button tone="quiet" Icon={ArrowLeft} data-flush-left onClick={quickStart.closeForm}>
          返回开启方式
        </Button>
      ) : (
        <header>
          <h1>你想如何开启自动触达？</h1>
          <p>
            {isFormShown
              ? '选择「c. 手动填写」后从右侧滑出表单栏；默认展示助手名、目标画像*、签名、邮箱及执行策略核心项，其余收起'
              : '可依托企业档案与现有潜客由 AI 一键推演配置，也可在下方展开手动表单直接配置启动'}
          </p>
        </header>
      )}
      <div className={styles.row} data-layout={layout}>
        {isFormAlone ? null : <SourceChooser isFormShown={isFormShown} />}
        {isFormShown ? <ManualForm /> : null}
      </div>
    </div>
  );
}
