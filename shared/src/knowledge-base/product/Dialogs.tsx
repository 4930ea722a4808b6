import { useState, type Dispatch, type SetStateAction } from 'react';
import { showGlobalToast } from '@/design/theme';
import { useLatest } from '@/platform/use-latest';
import { useStillOpen } from '@/platform/use-still-open';
import { KB_MAX_SITES, rebuildKnowledgeBase, type KbRebuildAnswer } from '../api/client';
import type { KbTask } from '../api/records';
import { KbAddSiteModal } from '../sites/KbAddSiteModal';
import { KB_SITE_BUILD_BUSY_TEXT, KB_SITE_LIMIT_TEXT } from '../sites/messages';
import { CANCELLED, FILES_CHANGED } from '../upload/upload-store';
import type { KbPageProps } from './page-props';
import {
  isKnownRebuildFailure,
  quotaAfterRefusal,
  rebuildErrorMessage,
  rebuildFilesErrorMessage,
} from './rebuild-rules';
import { KbRebuildModal } from './KbRebuildModal';
import { SupplementDialog } from './SupplementDialog';
import { useAddSite } from './use-add-site';
import { useCreate } from './use-create';

export type DialogName = 'supplement' | 'site' | 'rebuild';

interface DialogsProps extends KbPageProps {
  dialog: DialogName | null;
  onDialog: Dispatch<SetStateAction<DialogName | null>>;
  task: KbTask | null;
  writesDisabled: boolean;
}

/** Lets one dialog leave before the next one comes. */
const BETWEEN_DIALOGS_MS = 150;

const rebuildTaskOf = ({ task, taskId }: KbRebuildAnswer): KbTask => {
  const now = new Date().toISOString();
  const begun = { status: 'pending', stage: 'preparing', mode: 'build' } as const;
  return (
    task ?? {
      ...begun,
      taskId: taskId ?? '',
      message: '已提交，正在重新读取官网',
      startedAt: now,
      updatedAt: now,
    }
  );
};

/** What is done to a knowledge base that exists. */
export function Dialogs(props: DialogsProps) {
  const { overview, readings, work, dialog, onDialog, task, writesDisabled } = props;
  const { supplementUpload: files, rebuildUpload, uploadDisabled } = props;
  const { sites, rebuilds } = readings;
  const boundUrl = overview.binding?.websiteUrl ?? '';
  const create = useCreate(work, writesDisabled, boundUrl);
  const known = sites.data ?? { sites: [], maxSites: KB_MAX_SITES };

  const latest = useLatest(dialog);
  const isStillOpen = useStillOpen();
  /** Whoever closes a dialog while it is sending hears of a refusal all the same. */
  const tell = (name: DialogName, refusal: string | null): string | null => {
    if (refusal && !(isStillOpen() && latest.current === name)) showGlobalToast(refusal, 'error');
    return refusal;
  };
  /** Another one may have been opened while it was sending. */
  const leave = (name: DialogName) => onDialog((now) => (now === name ? null : now));
  const [leftOut, setLeftOut] = useState<string[]>([]);
  const addSite = useAddSite(
    known,
    () => {
      leave('site');
      setTimeout(() => {
        if (isStillOpen()) onDialog('supplement');
      }, BETWEEN_DIALOGS_MS);
    },
    (added) => {
      // Shown at once: reading the list anew may fail.
      if (added)
        sites.change((now) => ({ ...now, sites: [...now.sites.filter(({ id }) => id !== added.id), added] }));
      void sites.retry();
      void work.refresh();
    },
  );
  const openAddSite = () => {
    if (work.isRunning) showGlobalToast(KB_SITE_BUILD_BUSY_TEXT, 'info');
    else if (known.sites.length >= known.maxSites) showGlobalToast(KB_SITE_LIMIT_TEXT, 'info');
    else onDialog('site');
  };

  const rebuild = async (url: string | null): Promise<string | null> => {
    const answer = await work.submit({
      mode: 'build',
      send: () => (url === null && rebuildUpload ? rebuildUpload.submit() : rebuildKnowledgeBase(url ?? '')),
      taskOf: rebuildTaskOf,
    });
    if (answer.success) {
      leave('rebuild');
      return null;
    }
    const { status, errorCode, reason, details } = answer;
    if (reason === CANCELLED) return null;
    if (reason === FILES_CHANGED) return tell('rebuild', answer.error);
    if (answer.networkError) console.warn('[kb-rebuild] 请求没到服务端', status, answer.error);
    else if (!isKnownRebuildFailure(answer))
      console.warn('[kb-rebuild] 提交失败，原因未收录', { status, errorCode, reason, details });
    rebuilds.change((quota) => quotaAfterRefusal(quota, details));
    const messageOf = url === null ? rebuildFilesErrorMessage : rebuildErrorMessage;
    return tell('rebuild', messageOf(answer));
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
        onClose={() => {
          leave('supplement');
          setLeftOut([]);
        }}
        choice={props.supplement}
        onChoose={props.onSupplementChange}
        sites={sites.data}
        onRetrySites={sites.failure ? sites.retry : null}
        leftOut={leftOut}
        onLeaveOut={setLeftOut}
        boundUrl={boundUrl}
        task={task}
        writesDisabled={writesDisabled}
        upload={files}
        onPickFiles={pickFiles}
        onAddSite={openAddSite}
        onReadSites={async (urls, budget) => tell('supplement', await create(urls, budget))}
        onSendFiles={async () => {
          const isTaken = (await files?.submit()) ?? false;
          if (!isTaken) tell('supplement', '上传失败，请稍后重试');
          return isTaken;
        }}
      />
      <KbAddSiteModal visible={dialog === 'site'} {...addSite} />
      <KbRebuildModal
        visible={dialog === 'rebuild'}
        onClose={() => leave('rebuild')}
        boundUrl={boundUrl}
        quota={rebuilds.data}
        upload={rebuildUpload}
        onSubmit={rebuild}
      />
    </>
  );
}
