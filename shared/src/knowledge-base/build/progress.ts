/*
 * Derives what the banner, the step rows, the drawer and the overview say about a build from its
 * stage, mode and status. The stage is first turned into a step number from 0 to 3; comparing each
 * step's position with that number gives done, current or not reached. Texts then vary by mode,
 * because an upload has no website to read. Everything is computed from the arguments, and a
 * missing task is accepted throughout, so callers can render before one is loaded.
 */
import type { KbTask } from '../api/records';
import { NOOP_STATUS_LABEL, type KbStepState } from './labels';

/** A build's progress as the texts of the banner, the drawer, the list of builds and the overview. */

type Task = Partial<KbTask> | null | undefined;
export interface KbStep {
  label: string;
  state: KbStepState;
}
interface KbDetailedStep extends KbStep {
  detail: string;
}

/**
 * The position in this list is the step number, so the order must match STEP_BADGES and the label
 * arrays passed to stepsOf.
 */
const STAGE_STEPS = ['collect', 'publish', 'synthesize', 'done'] as const;
const STEP_BADGES = ['第一步', '第二步', '第三步', '第四步'] as const;

/** Stages before "collect" and unknown ones count as the first step. */
const stageIndexOf = (stage: string | null | undefined): number =>
  Math.max(
    0,
    STAGE_STEPS.findIndex((step) => step === stage),
  );
/**
 * "publish" gives index 1 and the second badge; "starting" is not in the list, so it gives index 0
 * and the first.
 */
function stageStep(task: Task): { index: number; badge: string } {
  const index = stageIndexOf(task?.stage);
  return { index, badge: STEP_BADGES[index] ?? '' };
}
/**
 * With current = 2, steps 0 and 1 are done, step 2 is current and step 3 is still empty.
 */
function stepState(step: number, current: number): KbStepState {
  if (step === current) return 'current';
  return step < current ? 'done' : '';
}

const isUpload = (task: Task): boolean => task?.mode === 'enrich';
/**
 * A missing or non-numeric count becomes 0, so that no text shows NaN.
 */
const collectedBy = (task: Task): number => Number(task?.collected) || 0;

/**
 * The count comes from the caller rather than from task.collected, and appears only in the two
 * "collect" texts.
 */
export function buildBannerInfo(task: Task, collected: number) {
  const { badge } = stageStep(task);
  // Shared by the stages before reading starts. The service's message, if not empty, replaces the
  // standard subtitle.
  const preparing = (title: string) => ({
    title,
    badge,
    subtitle: task?.message || '正在准备这一轮整理，稍等片刻',
  });
  // A missing stage is treated as "collect", whereas an unknown one reaches the default branch.
  // Both carry the first badge.
  switch (task?.stage ?? 'collect') {
    case 'queued':
      return preparing('排队中');
    case 'preparing':
      return preparing(isUpload(task) ? '正在准备上传资料' : '正在准备读取官网');
    case 'done':
      return { title: '整理完成', badge, subtitle: '知识页面已发布，可以先去浏览知识目录' };
    case 'collect':
      return isUpload(task)
        ? {
            title: '正在整理上传资料',
            badge,
            subtitle: `已经整理了 ${collected} 份资料，正在整理成公司知识和产品介绍`,
          }
        : {
            title: '正在读官网',
            badge,
            subtitle: `已经读了 ${collected} 个页面，正在整理成公司知识和产品介绍`,
          };
    case 'publish':
      return { title: '正在整理资料', badge, subtitle: '知识页面马上就好；发布之后可以先去浏览知识目录' };
    case 'synthesize':
      return {
        title: '正在写业务档案',
        badge,
        subtitle: '知识页面已发布 · 可以先去浏览知识目录；档案完成后会补上',
      };
    default:
      return preparing('正在启动整理');
  }
}

/**
 * Each label's position serves as its step number, so labels must be given in the order of the
 * stages.
 */
const stepsOf = (labels: readonly string[], task: Task): KbStep[] => {
  const { index } = stageStep(task);
  return labels.map((label, step) => ({ label, state: stepState(step, index) }));
};
/** The steps below the banner. */
export const buildStepper = (task: Task): KbStep[] =>
  stepsOf([isUpload(task) ? '整理上传资料' : '读官网', '整理资料', '生成业务档案', '完成'], task);

/** The steps in the list of builds. A build that found nothing new stops at the first step. */
export function progressSteps(task: Task): KbDetailedStep[] {
  const steps = stepsOf([isUpload(task) ? '上传资料' : '读官网', '整理资料', '写业务档案', '完成'], task);
  // Must come before the check for success: a no-op build may have succeeded, and would otherwise
  // show four completed steps.
  if (task?.noop)
    return steps.map(({ label }, step) =>
      step === 0
        ? { label, state: 'current', detail: NOOP_STATUS_LABEL }
        : { label, state: '', detail: '等待中' },
    );
  // The status overrides the stage here, so a partial build whose last stage was "collect" still
  // shows every step as done.
  if (task?.status === 'succeeded' || task?.status === 'partial')
    return steps.map(({ label }) => ({ label, state: 'done', detail: '已完成' }));
  // Failed and cancelled builds get here too: the step they stopped at stays current and shows the
  // task's message, if there is one.
  const details = { done: '已完成', current: task?.message || '进行中', '': '等待中' };
  return steps.map((step) => ({ ...step, detail: details[step.state] }));
}

export function drawerTitle(task: Task): string {
  // Unlike in the banner, a missing stage is not taken for "collect" but gets the starting title.
  switch (task?.stage) {
    case 'collect':
      return isUpload(task) ? '正在整理上传资料' : '正在读官网';
    case 'publish':
      return '正在整理资料';
    case 'synthesize':
      return '正在写业务档案';
    case 'done':
      return '整理完成';
    case 'queued':
      return '排队中';
    case 'starting':
    case 'preparing':
      return isUpload(task) ? '正在准备上传资料' : '正在准备读取官网';
    default:
      return '正在启动整理';
  }
}

function collectDetail(task: Task, pages: number): string {
  const collected = collectedBy(task);
  if (isUpload(task)) return collected > 0 ? `已整理 ${collected} 份资料` : '正在解析上传文件';
  // The build's own count wins; the number of existing pages stands in while it is 0. With
  // collected = 0 and pages = 30 the text says 30 pages.
  const read = collected || pages;
  return read > 0 ? `已读 ${read} 页` : '正在打开官网';
}

/** The steps in the progress drawer. @param existing number of finished documents and pages */
export function drawerSteps(task: Task, existing: { ready: number; pages: number }): KbDetailedStep[] {
  const { index } = stageStep(task);
  // The drawer has three steps and no final one. At stage "done" the index is 3, so all three are
  // done.
  const [collect, publish, write] = [stepState(0, index), stepState(1, index), stepState(2, index)];
  const publishing = {
    done: '知识页面已发布',
    current: isUpload(task) ? '正在整理上传的资料' : '正在生成知识页面',
    '': '发布后即可浏览',
  };
  return [
    {
      label: isUpload(task) ? '整理上传资料' : '读官网',
      state: collect,
      detail: collectDetail(task, existing.pages),
    },
    { label: '整理资料', state: publish, detail: publishing[publish] },
    {
      label: '写业务档案',
      state: write,
      detail: write === 'current' ? `正在生成（${existing.ready}/3）` : '完成后可在线阅读与复制',
    },
  ];
}

/** The overview's title during a build. */
export function overviewRunningHead(task: Task): { title: string; subtitle: string } | null {
  // Null tells the caller that there is no running build to announce.
  if (!task) return null;
  const upload = isUpload(task);
  switch (task.stage) {
    case 'collect':
      return upload
        ? { title: '正在整理上传资料', subtitle: '继续解析上传的文件；已收录的知识页面仍可正常浏览。' }
        : {
            title: '正在补充官网内容',
            subtitle: '继续读官网里还没收录的页面；已收录的知识页面仍可正常浏览。',
          };
    case 'publish':
      return {
        title: '正在整理资料',
        subtitle: `${upload ? '上传的资料正在' : '新的官网内容正在'}整理成知识页面；完成后知识目录会自动更新。`,
      };
    case 'synthesize':
      return {
        title: '正在写业务档案',
        subtitle: '知识页面已更新；三份业务档案正在按新内容重写，完成后自动刷新。',
      };
    // Stages before "collect", a missing stage and unknown ones share this text.
    default:
      return { title: '正在启动整理', subtitle: '正在准备这一轮整理，稍等片刻。' };
  }
}
