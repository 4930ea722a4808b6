import { isEmailPlanAction } from '../../approval/plan-steps';
import type { OutreachPlanStep } from '../../model/plan';

type Action = string | null | undefined;
/** The fields that name a step. The actions in a company's overview have them too. */
type NamedStep = Pick<
  OutreachPlanStep,
  'action' | 'sequence_no' | 'contact_id' | 'contact_name' | 'contact_title'
>;
const codeOf = (action: Action) => action?.trim().toLowerCase() ?? '';

const OUTREACH_ACTION_LABELS = new Map([
  ['linkedin.view_profile', '浏览主页'],
  ['linkedin.like_post', '点赞动态'],
  ['linkedin.comment_post', '评论动态'],
  ['linkedin.follow_profile', '关注主页'],
  ['linkedin.send_invite', '发送好友邀请'],
  ['linkedin.send_invite_with_note', '发送好友邀请（含备注）'],
  ['linkedin.send_message', '发送开发信'],
  ['email.send_mail', '发送邮件'],
  ['whatsapp.check_account', '检测 WhatsApp'],
  ['whatsapp.send_message', '发送 WhatsApp'],
  ['instagram.view_profile', '查看主页'],
  ['instagram.list_posts', '查看帖子列表'],
  ['instagram.follow_profile', '关注账号'],
  ['instagram.like_post', '点赞动态'],
  ['instagram.comment_post', '评论动态'],
  ['instagram.send_message', '发送 Instagram 私信'],
  ['outreach.check_plan', '沉默检查'],
]);
export const resolvePlanActionShortLabel = (action: Action): string =>
  OUTREACH_ACTION_LABELS.get(codeOf(action)) ?? (action?.trim() || '执行动作');

/** Whether the step sends a text that the user can read. */
export const isExpandablePlanAction = (action: Action): boolean =>
  /message|mail|comment|invite_with_note/.test(codeOf(action));

export function resolveStepChannelLabel(action: Action): string | null {
  const code = codeOf(action);
  if (code.startsWith('linkedin.')) return 'LinkedIn';
  if (isEmailPlanAction(action)) return '邮箱';
  if (code.startsWith('whatsapp.')) return 'WhatsApp';
  return code.startsWith('instagram.') ? 'Instagram' : null;
}

export type StepIcon = 'like' | 'heart' | 'mail' | 'message' | 'invite' | 'view' | 'click';
const ICONS: [RegExp, StepIcon][] = [
  [/like/, 'like'],
  [/heart|reaction/, 'heart'],
  [/mail/, 'mail'],
  [/message|comment/, 'message'],
  [/invite|follow/, 'invite'],
  [/view|browse|profile/, 'view'],
];
export const resolvePlanStepIcon = (action: Action): StepIcon =>
  ICONS.find(([words]) => words.test(codeOf(action)))?.[1] ?? 'click';

export const resolveStepContactLine = ({ contact_name, contact_id }: OutreachPlanStep): string | null =>
  contact_name?.trim() || contact_id?.trim() || null;
export const resolveStepContactTitle = ({ contact_title }: NamedStep): string | null =>
  contact_title?.trim() || null;
/** Null if the e-mail address already serves as the contact's name. */
export function resolveStepContactEmail(step: OutreachPlanStep): string | null {
  const email = step.contact_email?.trim();
  return email && email !== resolveStepContactLine(step) ? email : null;
}

/** "Anna Weber（采购经理）". */
function formatStepContactLabel(step: NamedStep): string {
  const { contact_name, contact_id } = step;
  const title = resolveStepContactTitle(step);
  const name = contact_name?.trim();
  return name && title ? `${name}（${title}）` : name || contact_id?.trim() || '';
}

/** The prefilled chat messages for changing the plan of one company and of several. */
export const REVISE_PLAN = '帮我对该公司的触达计划进行以下修改： ';
export const REVISE_PLANS = '帮我对以上公司的触达计划进行以下修改： ';
/** With the mail's number, since a contact gets several. */
export const nameMailOf = (step: NamedStep): string =>
  [formatStepContactLabel(step), step.sequence_no && `第 ${step.sequence_no} 封`].filter(Boolean).join(' · ');
/** The prefilled chat message for changing a step's text. Names the mail, since titles can be the same for several people. */
export const resolveStepRevisePreset = (
  step: NamedStep,
  title = resolvePlanActionShortLabel(step.action),
): string => `帮我修改这条触达动作的文案：「${[title, nameMailOf(step)].filter(Boolean).join(' · ')}」： `;
