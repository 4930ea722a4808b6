import { Suspense } from 'react';
import { Button } from '@/design/controls/button';
import { ContentErrorBoundary, Spinner } from '@/design/controls/loading';
import { GeneralModal } from '@/design/controls/modal';
import { useScreenFlag } from '@/design/theme';
import { lazyPart } from '@/platform/lazy-part';
import { LoadingArea } from '@/platform/loading-area';
import { useCustomerContext } from '@/prospects/store/store';
import { canSubmitByQueue, queueImpactText } from '../rules/queue';
import { useChecks, useChecksStore } from '../state/context';
import { countSubmittable } from '../sheet/rows';
import styles from './source.module.css';
import { useProspectPick } from './use-prospect-pick';

const UploadView = lazyPart(async () => (await import('./UploadView')).UploadView);
const ProspectPicker = lazyPart(async () => (await import('./ProspectPicker')).ProspectPicker);

/** Below this window height the dialog takes up more of it, and `source.module.css` hides secondary content. */
const LOW_WINDOW = 820;

/** The dialog for selecting companies from files or prospects. */
export function SourceDialog() {
  const view = useChecks((state) => state.view);
  const { switchView } = useChecksStore().getState();
  // Used here, so that search and filter are kept while the dialog is closed.
  const pick = useProspectPick(view === 'prospect');
  const isUpload = view === 'card';
  const isLow = useScreenFlag(({ height }) => height > 0 && height < LOW_WINDOW);
  return (
    <GeneralModal
      visible={view !== 'home'}
      accessibilityLabel={isUpload ? '上传文件' : '潜客背调'}
      width={isUpload ? 680 : 1000}
      maxWidth="94%"
      height={isLow ? '94%' : '84dvh'}
      contentPadding={0}
      showButton={false}
      onClose={() => switchView('home')}
      formContent={
        <div className={styles.dialog}>
          <ContentErrorBoundary fills text="这里的内容无法显示" resetKey={view}>
            <Suspense fallback={<LoadingArea />}>
              {isUpload ? <UploadView /> : <ProspectPicker pick={pick} />}
            </Suspense>
          </ContentErrorBoundary>
          <Footer />
        </div>
      }
    />
  );
}

/** Texts and action of the footer for the selected prospects, the selected rows of a table, or images of business cards. */
function useFooter() {
  const { view, queue, sheet, images, ...actions } = useChecks();
  const selectedCount = useCustomerContext((state) => state.selectedCompanyIds.length);
  if (view === 'prospect') {
    // Ten companies take about three minutes.
    const minutes = Math.max(1, Math.ceil((selectedCount * 3) / 10));
    return {
      label: `生成 ${selectedCount} 份报告`,
      hint: `${queueImpactText(selectedCount, queue)} · 预计 ${minutes} 分钟完成`,
      canSubmitSource: canSubmitByQueue(selectedCount, queue),
      submitFromDialog: actions.startProspectChecks,
    };
  }
  const hasCapacity = !queue || queue.remaining_companies > 0;
  const selectedRowCount = sheet?.selected.size ?? 0;
  if (!sheet || !selectedRowCount)
    return {
      label: '开始识别',
      hint: `${images.length} 张图片已就绪 · 识别预计 10 秒`,
      canSubmitSource: hasCapacity && images.length > 0,
      submitFromDialog: actions.recognizeCardImages,
    };
  const others = countSubmittable(sheet.rows) - selectedRowCount;
  return {
    label: `背调 ${selectedRowCount} 家`,
    hint: `已选 ${selectedRowCount} 家${others > 0 ? ` · 另有 ${others} 家本次未选` : ''}`,
    canSubmitSource: hasCapacity,
    submitFromDialog: actions.startSheetChecks,
  };
}

function Footer() {
  const { label, hint, canSubmitSource, submitFromDialog } = useFooter();
  const isBusy = useChecks((state) => state.cardStage !== null);
  return (
    <footer className={styles.footer}>
      <p>{hint}</p>
      <Button
        tone="primary"
        aria-label="提交并生成背调报告"
        aria-busy={isBusy}
        disabled={isBusy || !canSubmitSource}
        onClick={() => void submitFromDialog()}
      >
        {isBusy ? <Spinner size={18} color="#fff" /> : label}
      </Button>
    </footer>
  );
}
