import type { Dispatch, SetStateAction } from 'react';
import { loadedData } from '@/core/reading';
import { showGlobalToast } from '@/design/theme';
import { useLatest } from '@/platform/use-latest';
import { useIsMounted } from '@/platform/use-is-mounted';
import { KB_MAX_SITES, rebuildKnowledgeBase, type KbRebuildResponse } from '../api/client';
import type { KbTask } from '../api/records';
import { KbAddSiteModal } from '../sites/KbAddSiteModal';
import { KB_SITE_BUILD_BUSY_TEXT, KB_SITE_LIMIT_TEXT } from '../sites/messages';
import { CANCELLED, FILES_CHANGED } from '../upload/upload-store';
import type { KbPageProps } from './page-props';
import {
  isKnownRebuildFailure,
  quotaAfterFailure,
  rebuildErrorMessage,
  rebuildFilesErrorMessage,
} from './rebuild-rules';
import { KbRebuildModal } from './KbRebuildModal';
import { SupplementDialog } from './SupplementDialog';
import { useAddSite } from './use-add-site';
import { useBuildFromSites } from './use-build-from-sites';

export type DialogName = 'supplement' | 'site' | 'rebuild';

interface DialogsProps extends KbPageProps {
  dialog: DialogName | null;
  onDialog: Dispatch<SetStateAction<DialogName | null>>;
  /** Sites deselected in the supplement dialog, which closes while another site is added. */
  excludedSites: string[];
  onExcludeSites: (ids: string[]) => void;
  task: KbTask | null;
  /** The storage space is used up. */
  writesDisabled: boolean;
}

/** Time for the closing animation before the next dialog opens. */
const DIALOG_CLOSE_MS = 150;

const rebuildTaskOf = ({ task, taskId }: KbRebuildResponse): KbTask => {
  const now = new Date().toISOString();
  const initialState = { status: 'pending', stage: 'preparing', mode: 'build' } as const;
  return (
    task ?? {
      ...initialState,
      taskId: taskId ?? '',
      message: '已提交，正在重新读取官网',
      startedAt: now,
      updatedAt: now,
    }
  );
};

/** The dialogs that supplement and rebuild an existing knowledge base. */
export function Dialogs(props: DialogsProps) {
  const { overview, readings, taskRunner, dialog, onDialog, task, writesDisabled } = props;
  const { supplementUpload: files, rebuildUpload, uploadDisabled } = props;
  const { sites, rebuilds } = readings;
  const boundUrl = overview.binding?.websiteUrl ?? '';
  const buildFromSites = useBuildFromSites(taskRunner, writesDisabled, boundUrl);
  const siteList = loadedData(sites) ?? { sites: [], maxSites: KB_MAX_SITES };

  const openDialog = useLatest(dialog);
  const isMounted = useIsMounted();
  /** Shows the error as a toast if its dialog has been closed while sending. */
  const reportError = (name: DialogName, error: string | null): string | null => {
    if (error && !(isMounted() && openDialog.current === name)) showGlobalToast(error, 'error');
    return error;
  };
  /** Closes this dialog only; another may have been opened while sending. */
  const closeDialog = (name: DialogName) => onDialog((current) => (current === name ? null : current));
  const { reset: resetAddSite, ...addSite } = useAddSite(
    siteList,
    () => {
      closeDialog('site');
      setTimeout(() => {
        if (isMounted()) onDialog((current) => current ?? 'supplement');
      }, DIALOG_CLOSE_MS);
    },
    (added) => {
      // Added at once, because reloading the list may fail.
      if (added)
        sites.change((current) => ({
          ...current,
          sites: [...current.sites.filter(({ id }) => id !== added.id), added],
        }));
      void sites.retry();
      void taskRunner.refresh();
    },
    (error) => reportError('site', error),
  );
  const openAddSite = () => {
    if (taskRunner.isRunning) showGlobalToast(KB_SITE_BUILD_BUSY_TEXT, 'info');
    else if (siteList.sites.length >= siteList.maxSites) showGlobalToast(KB_SITE_LIMIT_TEXT, 'info');
    else {
      resetAddSite();
      onDialog('site');
    }
  };

  const rebuild = async (url: string | null): Promise<string | null> => {
    const response = await taskRunner.submit({
      mode: 'build',
      request: () =>
        url === null && rebuildUpload ? rebuildUpload.submit() : rebuildKnowledgeBase(url ?? ''),
      taskOf: rebuildTaskOf,
    });
    if (response.success) {
      closeDialog('rebuild');
      return null;
    }
    const { status, errorCode, reason, details } = response;
    if (reason === CANCELLED) return null;
    if (reason === FILES_CHANGED) return reportError('rebuild', response.error);
    if (response.networkError) console.warn('[kb-rebuild] 请求没到服务端', status, response.error);
    else if (!isKnownRebuildFailure(response))
      console.warn('[kb-rebuild] 提交失败，原因未收录', { status, errorCode, reason, details });
    rebuilds.change((quota) => quotaAfterFailure(quota, details));
    const messageOf = url === null ? rebuildFilesErrorMessage : rebuildErrorMessage;
    return reportError('rebuild', messageOf(response));
  };
  const pickFiles = (folder: boolean) => {
    if (writesDisabled) showGlobalToast('档案空间已用完，暂时不能再上传或补充', 'info');
    else if (uploadDisabled) showGlobalToast('正在上传，请稍候', 'info');
    else if (files) files.pick(folder);
    else showGlobalToast('上传资料请在桌面端或网页端使用', 'info');
  };
  return (
    <>
      <SupplementDialog
        visible={dialog === 'supplement'}
        onClose={() => closeDialog('supplement')}
        choice={props.supplement}
        onChoiceChange={props.onSupplementChange}
        sites={loadedData(sites)}
        onRetrySites={sites.failure ? sites.retry : null}
        excludedSites={props.excludedSites}
        onExcludeSites={props.onExcludeSites}
        boundUrl={boundUrl}
        task={task}
        writesDisabled={writesDisabled}
        upload={files}
        onPickFiles={pickFiles}
        onAddSite={openAddSite}
        onBuildFromSites={async (urls, budget) =>
          reportError('supplement', await buildFromSites(urls, budget))
        }
        onUploadFiles={async () => {
          const isAccepted = (await files?.submit()) ?? false;
          if (!isAccepted) reportError('supplement', '上传失败，请稍后重试');
          return isAccepted;
        }}
      />
      <KbAddSiteModal visible={dialog === 'site'} {...addSite} />
      <KbRebuildModal
        visible={dialog === 'rebuild'}
        onClose={() => closeDialog('rebuild')}
        boundUrl={boundUrl}
        quota={loadedData(rebuilds)}
        onRetryQuota={rebuilds.failure ? rebuilds.retry : undefined}
        upload={rebuildUpload}
        onSubmit={rebuild}
      />
    </>
  );
}
