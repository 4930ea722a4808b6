/*
 * Checks the progress texts for chosen stages, modes and statuses, with partial tasks as input.
 * The first test covers the wording of banner and drawer, the second how status and the no-op flag
 * override the stage.
 */
import { expect, test } from 'vitest';
import { buildBannerInfo, drawerSteps, drawerTitle, progressSteps } from './progress';

/**
 * No finished documents or pages, so a count in the expected text must come from the task itself.
 */
const NOTHING = { ready: 0, pages: 0 };

test('banner and drawer texts follow the stage of the build', () => {
  const upload = { mode: 'enrich', stage: 'collect', collected: 12 } as const;
  expect(buildBannerInfo(upload, 12)).toMatchObject({ badge: '第一步', title: '正在整理上传资料' });
  expect(drawerSteps(upload, NOTHING)[0]).toMatchObject({ state: 'current', detail: '已整理 12 份资料' });
  expect(drawerSteps({ stage: 'collect' }, { ready: 0, pages: 30 })[0]?.detail).toBe('已读 30 页');
  // Without a task the first step is current, and a count of zero gives the opening text instead
  // of "0 pages".
  expect(drawerSteps(null, NOTHING)[0]?.detail).toBe('正在打开官网');
  expect(drawerSteps({ stage: 'synthesize' }, { ready: 1, pages: 9 }).map(({ detail }) => detail)).toEqual([
    '已读 9 页',
    '知识页面已发布',
    '正在生成（1/3）',
  ]);
  // The same stage reads differently in the two places: the drawer knows "starting", while the
  // banner treats it like an unknown stage.
  expect([drawerTitle({ stage: 'starting' }), buildBannerInfo({ stage: 'starting' }, 0).title]).toEqual([
    '正在准备读取官网',
    '正在启动整理',
  ]);
  // An unknown stage counts as the first step.
  expect(buildBannerInfo({ stage: 'build' }, 0)).toMatchObject({ badge: '第一步', title: '正在启动整理' });
});

const states = (task: Parameters<typeof progressSteps>[0]) => progressSteps(task).map(({ state }) => state);

test('a finished task has completed all steps, unless it found nothing new', () => {
  expect(states({ status: 'partial', stage: 'collect' })).toEqual(['done', 'done', 'done', 'done']);
  // The no-op flag wins over both the succeeded status and the "done" stage.
  expect(states({ status: 'succeeded', noop: true, stage: 'done' })).toEqual(['current', '', '', '']);
  expect(states({ status: 'running', stage: 'publish' })).toEqual(['done', 'current', '', '']);
});
