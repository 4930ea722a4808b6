import { useState } from 'react';
import { LoadFailure } from '@/design/controls/loading';
import { FormDialog } from '@/design/controls/modal';
import { SegmentedControl } from '@/design/controls/segments';
import { toggleItem } from '@/platform/toggle-item';
import type { KbSites, KbTask } from '../api/records';
import { BUDGET_OPTIONS, DEFAULT_BUDGET } from '../build/labels';
import { KbButton, KbCancelButton, KbModalError, KbModalNote, KbSkeleton } from '../kit';
import { KbSiteList } from '../sites/KbSiteList';
import { SelectedFiles } from '../upload/SelectedFiles';
import { PickFiles } from '../upload/DropZone';
import { KB_UPLOAD_MAX_BATCH_MB, KB_UPLOAD_MAX_FILE_MB } from '../upload/selection';
import type { KbUploadHandle } from '../upload/types';
import styles from './product.module.css';

const TABS = [
  { value: 'web', label: '继续读官网' },
  { value: 'files', label: '上传资料' },
] as const;
/** The selected tab and page limit; kept while the dialog is closed. */
export interface SupplementChoice {
  tab: (typeof TABS)[number]['value'];
  budget: number;
}
export const DEFAULT_SUPPLEMENT_CHOICE: SupplementChoice = { tab: 'web', budget: DEFAULT_BUDGET };

interface SupplementDialogProps {
  visible: boolean;
  onClose: () => void;
  choice: SupplementChoice;
  onChoiceChange: (choice: SupplementChoice) => void;
  sites: KbSites | undefined;
  /** Set if the sites could not be loaded. */
  onRetrySites: (() => unknown) | null;
  /** Deselected sites. All others are read, including new ones. */
  excludedSites: readonly string[];
  onExcludeSites: (ids: string[]) => void;
  boundUrl: string;
  task: KbTask | null;
  writesDisabled: boolean;
  upload: KbUploadHandle | undefined;
  onPickFiles: (folder: boolean) => void;
  onAddSite: () => void;
  /** Resolves to an error text or null. */
  onBuildFromSites: (addresses: string[], budget: number) => Promise<string | null>;
  onUploadFiles: () => Promise<boolean>;
}

/** Adds content to a knowledge base: more pages of its web sites, or files. */
export function SupplementDialog(props: SupplementDialogProps) {
  const { visible, onClose, choice, onChoiceChange, sites, excludedSites, boundUrl, writesDisabled, upload } =
    props;
  const { onBuildFromSites, onUploadFiles } = props;
  const { tab, budget } = choice;
  const [error, setError] = useState<string | null>(null);
  const [sentTab, setSentTab] = useState<SupplementChoice['tab'] | null>(null);
  const isSending = sentTab !== null;
  /** A build from web sites can no longer be cancelled; an upload continues when the dialog is closed. */
  const isSubmitted = sentTab === 'web';
  const close = () => {
    setError(null);
    onClose();
  };

  const siteList = sites?.sites ?? [];
  const selected = siteList.filter(({ id }) => !excludedSites.includes(String(id)));
  const addresses = (siteList.length ? selected.map(({ url }) => url) : [boundUrl])
    .map((url) => url.trim())
    .filter(Boolean);
  const canSend = tab === 'web' ? addresses.length > 0 : (upload?.state.accepted.length ?? 0) > 0;
  /** Returns whether the service has accepted the request. Errors of files are shown beside them. */
  const send = async (): Promise<boolean> => {
    if (tab === 'files') return onUploadFiles();
    const sitesError = await onBuildFromSites(addresses, budget);
    setError(sitesError);
    return sitesError === null;
  };
  const submit = async () => {
    setError(null);
    setSentTab(tab);
    const isAccepted = await send();
    setSentTab(null);
    if (isAccepted) close();
  };
  return (
    <FormDialog
      visible={visible}
      onClose={close}
      title="补充资料/网站"
      width={560}
      isBusy={isSubmitted}
      head={
        <div className={styles.dialogHead}>
          <p>可以继续读官网里还没收录的页面，也可以直接上传公司资料让澜策解析。</p>
          <SegmentedControl
            label="补充什么"
            segments={TABS}
            value={tab}
            onChange={(next) => {
              onChoiceChange({ ...choice, tab: next });
              setError(null);
            }}
          />
        </div>
      }
      foot={
        <>
          <KbCancelButton label={tab === 'web' ? '取消' : '关闭'} disabled={isSubmitted} />
          <KbButton
            label="开始补充"
            variant="primary"
            // An upload continues when the page is left, and is still running when it opens again.
            loading={isSending || (tab === 'files' && upload?.busy === true)}
            loadingLabel="正在补充…"
            disabled={writesDisabled || !canSend}
            onPress={submit}
          />
        </>
      }
    >
      <div className={styles.dialog}>
        {tab === 'web' ? (
          <WebTab {...props} selected={selected.length} />
        ) : (
          <FilesTab {...props} isSending={isSending} />
        )}
        {error ? <KbModalError text={error} /> : null}
      </div>
    </FormDialog>
  );
}

function WebTab(props: SupplementDialogProps & { selected: number }) {
  const {
    sites,
    onRetrySites,
    excludedSites,
    onExcludeSites,
    task,
    onAddSite,
    choice,
    onChoiceChange,
    selected,
  } = props;
  const { budget } = choice;
  const siteList = sites?.sites ?? [];
  const toggle = (id: string) => onExcludeSites(toggleItem(excludedSites, id));
  const siteShareText = siteList.length ? `，分给选中的 ${selected} 个站点；` : '，';
  return (
    <>
      <div className={styles.sitesHead}>
        <strong>来源站点</strong>
        <small>{sites ? `已用 ${sites.sites.length}/${sites.maxSites} 个` : null}</small>
        <KbButton label="添加来源站点" small onPress={onAddSite} testID="kb-supplement-add-site" />
      </div>
      {sites ? (
        <KbSiteList
          sites={siteList}
          taskSites={task?.sites ?? null}
          selectedIds={siteList.map(({ id }) => String(id)).filter((id) => !excludedSites.includes(id))}
          onToggleSelect={toggle}
        />
      ) : onRetrySites ? (
        <LoadFailure text="站点列表暂时读不出来，稍后再试一次。" onRetry={onRetrySites} />
      ) : (
        <KbSkeleton variant="block" />
      )}
      <div className={styles.budgets} role="radiogroup" aria-label="本轮最多读多少页">
        {BUDGET_OPTIONS.map(({ value, label, hint }) => (
          <label key={value}>
            <input
              type="radio"
              name="kb-budget"
              checked={value === budget}
              onChange={() => onChoiceChange({ ...choice, budget: value })}
            />
            <strong>{label}</strong>
            <small>{hint}</small>
          </label>
        ))}
      </div>
      {siteList.length && !selected ? (
        <p className={styles.error} role="alert" data-testid="kb-supplement-no-site">
          至少选一个站点
        </p>
      ) : null}
      <KbModalNote>
        本轮最多新读 {budget} 个网页{siteShareText}已读过的页面不重复占额度。
        <br />
        添加站点只登记；点「开始补充」才会按站分配页数抓取。
      </KbModalNote>
    </>
  );
}

const FILES_HINT =
  '支持 PDF / Word / 表格 / 图片；' +
  `单个不超过 ${KB_UPLOAD_MAX_FILE_MB}MB，一次不超过 ${KB_UPLOAD_MAX_BATCH_MB}MB。`;

type FilesTabProps = SupplementDialogProps & { isSending: boolean };
function FilesTab({ upload, writesDisabled, onPickFiles, isSending }: FilesTabProps) {
  if (!upload) return <KbButton label="选择文件" onPress={() => onPickFiles(false)} />;
  return (
    <>
      <PickFiles
        upload={upload}
        locked={isSending || writesDisabled || upload.busy}
        hint={FILES_HINT}
        onPick={onPickFiles}
      />
      <SelectedFiles {...upload} locked={upload.busy} onRemove={upload.remove} onClear={upload.clear} />
      <KbModalNote>
        选好文件后点「开始补充」，澜策才会开始上传并整理。上传的内容会作为新的资料加入企业档案，澜策读完会补进相关页面和业务档案。
      </KbModalNote>
    </>
  );
}
