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
import { canBeSubmitted } from '../state/intake';
import styles from './source.module.css';
import { useProspectPick } from './use-prospect-pick';

const UploadView = lazyPart(async () => (await import('./UploadView')).UploadView);
const ProspectPicker = lazyPart(async () => (await import('./ProspectPicker')).ProspectPicker);

/** Here the dialog takes all there is, and `source.module.css` leaves out what can be done without. */
const LOW_WINDOW = 820;

/** Other ways to name companies than typing them: files, and the user's own pool. */
export function SourceDialog() {
  const view = useChecks((state) => state.view);
  const { switchView } = useChecksStore().getState();
  // Search and filter wait for the next opening.
  const pick = useProspectPick(view === 'prospect');
  const isCard = view === 'card';
  const isLow = useScreenFlag(({ height }) => height > 0 && height < LOW_WINDOW);
  return (
    <GeneralModal
      visible={view !== 'home'}
      accessibilityLabel={isCard ? '上传文件' : '潜客背调'}
      width={isCard ? 680 : 1000}
      maxWidth="94%"
      height={isLow ? '94%' : '84dvh'}
      contentPadding={0}
      showButton={false}
      onClose={() => switchView('home')}
      formContent={
        <div className={styles.dialog}>
          <ContentErrorBoundary fills text="这里的内容无法显示" about={view}>
            <Suspense fallback={<LoadingArea />}>
              {isCard ? <UploadView /> : <ProspectPicker pick={pick} />}
            </Suspense>
          </ContentErrorBoundary>
          <Footer />
        </div>
      }
    />
  );
}

function useFooter() {
  const { view, queue, sheet, images, cardStage, ...deeds } = useChecks();
  const ticked = useCustomerContext((state) => state.selectedCompanyIds.length);
  if (view === 'prospect')
    return {
      label: `生成 ${ticked} 份报告`,
      hint: `${queueImpactText(ticked, queue)} · 预计 ${Math.max(1, Math.ceil((ticked * 3) / 10))} 分钟完成`,
      canSubmitSource: !cardStage && canSubmitByQueue(ticked, queue),
      submitFromDialog: deeds.startProspectChecks,
    };
  const hasRoom = !cardStage && (!queue || queue.remaining_companies > 0);
  const chosen = sheet?.selected.size ?? 0;
  if (!sheet || !chosen)
    return {
      label: '开始识别',
      hint: `${images.length} 张图片已就绪 · 识别预计 10 秒`,
      canSubmitSource: hasRoom && images.length > 0,
      submitFromDialog: deeds.recognizeCardImages,
    };
  const others = canBeSubmitted(sheet) - chosen;
  return {
    label: `背调 ${chosen} 家`,
    hint: `已选 ${chosen} 家${others > 0 ? ` · 另有 ${others} 家本次未选` : ''}`,
    canSubmitSource: hasRoom,
    submitFromDialog: deeds.startSheetChecks,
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
        disabled={!canSubmitSource}
        onClick={() => void submitFromDialog()}
      >
        {isBusy ? <Spinner size={18} color="#fff" /> : label}
      </Button>
    </footer>
  );
}
