import { useState } from 'react';
import { FormDialog } from '@/design/controls/modal';
import { SegmentedControl } from '@/design/controls/segments';
import type { KbRebuildQuota } from '../api/records';
import { KbBadge, KbButton, KbIcon, KbModalError, KbTextField } from '../kit';
import { SelectedFiles } from '../upload/SelectedFiles';
import { PickFiles } from '../upload/DropZone';
import type { KbRebuildUpload } from '../upload/types';
import styles from './product.module.css';
import { rebuildBlocked, rebuildQuotaLine, rebuildWaitMessage, rebuildWindowLines } from './rebuild-rules';

const MODES = [
  { value: 'url', label: '填写网址' },
  { value: 'upload', label: '上传文件' },
] as const;

interface KbRebuildModalProps {
  visible: boolean;
  onClose: () => void;
  /** The web site of the current knowledge base; empty if there is none. */
  boundUrl: string;
  quota: KbRebuildQuota | undefined;
  /** Set if the quota could not be loaded. */
  onRetryQuota: (() => unknown) | undefined;
  upload: KbRebuildUpload | undefined;
  /** Rebuilds from a web address, or from the selected files if null. Resolves to an error text or null. */
  onSubmit: (url: string | null) => Promise<string | null>;
}

/** Rebuilds the whole knowledge base from a web site or from files. */
export const KbRebuildModal = (props: KbRebuildModalProps) => (props.visible ? <Dialog {...props} /> : null);

function Dialog({ onClose, boundUrl, quota, onRetryQuota, upload, onSubmit }: KbRebuildModalProps) {
  const [mode, setMode] = useState<'url' | 'upload'>('url');
  const [url, setUrl] = useState('');
  const [error, setError] = useState<string | null>(null);
  const [isSending, setIsSending] = useState(false);
  const isBlocked = rebuildBlocked(quota);
  const isReady = mode === 'url' ? url.trim() !== '' : upload?.state.ready === true && !upload.busy;
  const canSubmit = !isSending && !isBlocked && isReady;
  const { loaded, total } = upload?.progress ?? { loaded: 0, total: 1 };
  /** Until all files have arrived, nothing is rebuilt. */
  const canCancel = !isSending || (mode === 'upload' && loaded < total);
  const submit = async () => {
    if (!canSubmit) return;
    setIsSending(true);
    setError(null);
    const submitError = await onSubmit(mode === 'url' ? url.trim() : null);
    setIsSending(false);
    setError(submitError);
  };
  return (
    <FormDialog
      visible
      onClose={onClose}
      title="重新建立企业档案"
      width={520}
      isBusy={isSending}
      foot={
        <>
          <KbButton
            label="取消"
            disabled={!canCancel}
            onPress={() => {
              upload?.cancel();
              onClose();
            }}
          />
          <KbButton
            label="开始重新构建"
            variant="primary"
            loading={isSending}
            loadingLabel="正在提交…"
            disabled={!canSubmit}
            onPress={submit}
          />
        </>
      }
    >
      <div className={styles.dialog}>
        <div className={styles.currentSite}>
          <small>当前官网</small>
          <KbIcon name="globe" size={15} />
          <span className="sw-one-line">{boundUrl.trim() || '还没有登记官网'}</span>
          {boundUrl.trim() ? <KbBadge label="当前使用中" tone="brand" /> : null}
        </div>
        {upload ? (
          <SegmentedControl
            label="从哪里重新构建"
            segments={MODES.map((segment) => ({ ...segment, disabled: isSending }))}
            value={mode}
            onChange={(next) => {
              setMode(next);
              setError(null);
            }}
          />
        ) : null}
        <Limits quota={quota} />
        {onRetryQuota ? <KbModalError text="剩余重新构建次数读取失败" onRetry={onRetryQuota} /> : null}
        {mode === 'url' ? (
          <div className={styles.field} data-disabled={isBlocked || undefined}>
            <strong>要重新构建的官网</strong>
            <KbTextField
              isAddress
              value={url}
              onChange={setUrl}
              onSubmit={() => void submit()}
              editable={!isSending && !isBlocked}
              takesFocus
              accessibilityLabel="要重新构建的官网"
              placeholder="填写要重新构建的官网地址，可填新网址"
            />
          </div>
        ) : (
          <Files upload={upload} isLocked={isSending || isBlocked} />
        )}
        {error ? <KbModalError text={error} /> : null}
      </div>
    </FormDialog>
  );
}

function Limits({ quota }: { quota: KbRebuildQuota | undefined }) {
  const isBlocked = rebuildBlocked(quota);
  const line = isBlocked
    ? ['重新构建次数已用完', rebuildWaitMessage(quota)].filter(Boolean).join(' · ')
    : rebuildQuotaLine(quota);
  return (
    <div className={styles.limits} data-blocked={isBlocked || undefined}>
      <KbIcon name="clock" size={15} />
      <div>
        <p>{quota?.unlimited ? '内部账号不限重新构建次数' : '每 24 小时 1 次，每 90 天最多 3 次'}</p>
        {line ? <strong>{line}</strong> : null}
        {rebuildWindowLines(quota).map((text) => (
          <p key={text}>{text}</p>
        ))}
      </div>
    </div>
  );
}

function Files({ upload, isLocked }: { upload: KbRebuildUpload | undefined; isLocked: boolean }) {
  if (!upload) return null;
  const { accepted, errors, ignoredCount } = upload.state;
  const isEmpty = !accepted.length && !errors.length && !ignoredCount;
  // Files that were sent from the other dialog may still be uploading.
  const locked = isLocked || upload.busy;
  return (
    <div className={styles.field}>
      <strong>要重新构建用的资料</strong>
      <PickFiles
        upload={upload}
        locked={locked}
        hint={isEmpty ? 'PDF、Word、Excel、图片等公司资料都可以' : null}
        onPick={upload.pick}
      />
      {isEmpty && !upload.error ? null : (
        <SelectedFiles {...upload} locked={locked} onRemove={upload.remove} onClear={upload.clear} />
      )}
    </div>
  );
}
