import { GRADE_LABELS } from './options';

/** Texts of the editor, some of which the audience screens show too. */
export const AGENT_COPY = {
  task: '获客任务',
  createTask: '新建获客任务',
  newTitle: '你想找什么样的客户？',
  start: '开始找客',
  runNow: '立即运行',
  running: '运行中',
  autoRun: '自动运行',
  discardTitle: '放弃未保存的修改？',
  discardDescription: '当前表单还有未保存的内容，离开后将丢失这些修改。',
  discardConfirm: '放弃修改',
  discardCancel: '继续编辑',
  runConfirmCancel: '再想想',
  gradeP1: GRADE_LABELS.p1,
  gradeP2: GRADE_LABELS.p2,
  gradeP3: GRADE_LABELS.p3,
} as const;
